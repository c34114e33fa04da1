#include "client/crash_reporter.h"

#include "base/exceptions.h"
#include "base/files.h"
#include "base/log/log_listener.h"
#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "client/release.h"
#include "engine/device/device_info.h"
#include "network/transport/random_id.h"

#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <new>

#define UNW_LOCAL_ONLY
#include <libunwind.h>

namespace velkor {
namespace {

constexpr std::string_view kRanFor = "Ran for ";
constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGSYS};

// A program that crashes may have no memory left, and its threads may hold locks for ever. So the signal's handler
// finds here what it tells, and calls only the system, libunwind, and {fmt} for simple values.
[[clang::no_destroy]] std::string reportFile, run, graphics;
const char* program;  // its file
time_t start;
std::array<std::array<char, 300>, 100> lastLines;
size_t lineCount;

void AddLine(std::string_view source, std::string_view text) {
  auto& line = lastLines[lineCount++ % lastLines.size()];
  *fmt::format_to_n(line.data(), line.size() - 1, "{}: {}", source, text).out = '\0';
}

/// The first line, since what is sent and received follows it, without a link's parameters and without words that may
/// be an id, a token, an e-mail address or the user's name.
std::string WithoutSecrets(std::string_view text) {
  text = Trim(text);
  text = text.substr(0, text.find_first_of("\n?"));
  std::string result;
  for (size_t begin = 0, end = 0; begin < text.size(); begin = end) {
    end = std::min(text.find_first_of(" /=&,:\"'()[]{}", begin), text.size() - 1) + 1;
    const std::string_view word = text.substr(begin, end - begin);
    const bool isSecret = word.find_first_of(word.size() > 7 ? "@0123456789" : "@") != word.npos;
    result.append(isSecret || result.ends_with("/home/") ? "*** " : word);
  }
  return result;
}

/// False when the disk is full.
template <class... Args>
bool Print(int file, fmt::format_string<Args...> format, const Args&... args) {
  char text[2000];
  const auto end = fmt::vformat_to_n(text, sizeof text, format, fmt::make_format_args(args...)).out;
  return write(file, text, static_cast<size_t>(end - text)) == end - text;
}

const char* MapFile(const char* path) {
  struct stat status = {};
  const int file = open(path, O_RDONLY | O_CLOEXEC);
  fstat(file, &status);
  void* const content = mmap(nullptr, static_cast<size_t>(status.st_size), PROT_READ, MAP_PRIVATE, file, 0);
  close(file);
  return content == MAP_FAILED ? nullptr : static_cast<const char*>(content);
}

/// What the file of a program or a library calls it, if anything. libunwind would allocate memory to tell.
std::string_view FunctionAt(ElfW(Addr) address, const char* file) {
  if (!file) return {};
  const auto& header = *reinterpret_cast<const ElfW(Ehdr)*>(file);
  const std::span sections(reinterpret_cast<const ElfW(Shdr)*>(file + header.e_shoff), header.e_shnum);
  for (const ElfW(Shdr) & section : sections) {
    if (section.sh_type != SHT_SYMTAB && section.sh_type != SHT_DYNSYM) continue;
    const std::span symbols(reinterpret_cast<const ElfW(Sym)*>(file + section.sh_offset),
                            section.sh_size / sizeof(ElfW(Sym)));
    for (const ElfW(Sym) & symbol : symbols)
      if (address - symbol.st_value < symbol.st_size)
        return file + sections[section.sh_link].sh_offset + symbol.st_name;
  }
  return {};
}

/// Lines such as "velkor+0x1a2b3c _ZN6velkor4PlayEv", the innermost function first.
void PrintStack(int file, unw_context_t* context) {
  constexpr int kMostFrames = 100;
  unw_cursor_t cursor;
  unw_init_local2(&cursor, context, UNW_INIT_SIGNAL_FRAME);
  for (int i = 0; i < kMostFrames; ++i) {
    unw_word_t address = 0;
    unw_get_reg(&cursor, UNW_REG_IP, &address);
    if (i > 0) --address;  // the call, not what comes after it
    dl_find_object module = {};
    if (_dl_find_object(reinterpret_cast<void*>(address), &module) == 0) {
      address -= module.dlfo_link_map->l_addr;
      const char* const path = module.dlfo_link_map->l_name;  // empty for the program
      Print(file, "{}+{:#x} {:.1000}\n", *path ? basename(path) : "velkor", address,
            FunctionAt(address, *path ? MapFile(path) : program));
    } else {
      Print(file, "{:#x}\n", address);
    }
    if (unw_step(&cursor) <= 0) return;
  }
}

void WriteReport(int signal, const void* address, unw_context_t* context) {
  const int file = open(reportFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (file < 0) return;
  if (!Print(file, "{}\n{}{}{} seconds\n\n", run, graphics, kRanFor, time(nullptr) - start)) {
    unlink(reportFile.c_str());
    return;
  }
  const size_t count = lineCount;
  for (size_t i = count - std::min(count, lastLines.size()); i < count; ++i)
    Print(file, "{}\n", static_cast<const char*>(lastLines[i % lastLines.size()].data()));
  Print(file, "\nSIG{} at {}\n", sigabbrev_np(signal), address);
  PrintStack(file, context);
  Print(STDERR_FILENO, "velkor: This crash is described in {}\n", reportFile);
}

void OnCrash(int signal, siginfo_t* info, void* context) {
  static std::atomic_flag isBegun;
  while (isBegun.test_and_set()) pause();  // the program ends with the first thread's report
  alarm(10);                               // or when that waits for a lock
  const void* const address = info->si_code > 0 ? info->si_addr : nullptr;  // a signal that somebody has sent has none
  WriteReport(signal, address, static_cast<unw_context_t*>(context));
  std::signal(signal, SIG_DFL);
  raise(signal);  // arrives when this returns, so that a debugger or a core dump shows the place
}

std::terminate_handler endOnError;

void OnTerminate() {
  AddLine("CRASH", WithoutSecrets(MessageOf(std::current_exception())));
  endOnError();
}

/// An absurd size is for its caller to handle. When there is no memory for anything, nobody can.
void OnNoMemory() {
  void* volatile little = std::malloc(4 << 20);  // the compiler leaves out what nobody looks at
  if (!little) {
    AddLine("CRASH", "Out of memory");
    std::abort();
  }
  std::free(little);
  throw std::bad_alloc();
}

}  // namespace

std::filesystem::path CrashReport(const std::filesystem::path& profile, int age) {
  return profile / fmt::format("crash-{}.txt", age + 1);
}

bool HasCrashedAtStart(const std::filesystem::path& profile) {
  constexpr int kFirstSeconds = 10;
  const std::string report = ReadFile(CrashReport(profile, 0)).value_or("");
  for (std::string_view line : Split(report, '\n')) {
    if (!line.starts_with(kRanFor)) continue;
    line.remove_prefix(kRanFor.size());
    return ParseInteger<int>(line.substr(0, line.find(' '))).value_or(kFirstSeconds) < kFirstSeconds;
  }
  return false;
}

void NameGraphicsInCrashReports(const std::string& driver) { graphics = driver + "\n"; }

void ReportCrashes(const std::filesystem::path& profile, std::string_view edition) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  return;  // their reports tell more
#endif
  std::error_code ignored;
  create_directories(profile.parent_path(), ignored);
  mkdir(profile.c_str(), S_IRWXU);
  reportFile = CrashReport(profile, 0);  // the earlier ones move on
  if (std::filesystem::exists(reportFile, ignored)) {
    for (int age = kMostCrashReports - 1; age > 0; --age)
      rename(CrashReport(profile, age - 1), CrashReport(profile, age), ignored);
  }
  const DeviceInfo device = DeviceInfo::Read();
  run = fmt::format("velkor {}, edition {}\n{}, {}, {} MB of memory\nRun {}, started on {} UTC", ReleaseName(), edition,
                    device.operatingSystem, device.processor, device.memoryMegabytes, network::MakeRandomId(),
                    DeviceClock().UtcNow().ToText("yyyy-MM-dd HH:mm:ss"));
  program = MapFile("/proc/self/exe");
  start = time(nullptr);
  ListenToLog([](const LogCapture::Line& line) { AddLine(line.logger, WithoutSecrets(line.text)); });
  endOnError = std::set_terminate(OnTerminate);
  std::set_new_handler(OnNoMemory);

  // A stack that has overflowed has no room for the handler.
  alignas(16) static char memory[64 << 10];
  const stack_t stack = {.ss_sp = memory, .ss_flags = 0, .ss_size = sizeof memory};
  sigaltstack(&stack, nullptr);
  struct sigaction action = {};
  action.sa_sigaction = OnCrash;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK;
  for (const int signal : kSignals) sigaddset(&action.sa_mask, signal);  // a crash in the handler ends the program
  for (const int signal : kSignals) sigaction(signal, &action, nullptr);
}

}  // namespace velkor
