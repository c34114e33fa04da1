// Feeds one decoder with random bytes, to find inputs that crash it or cost more than they may.

#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "config/assets/zip_archive.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_device.h"
#include "engine/audio/vorbis_stream.h"
#include "engine/draw/texture_loader.h"
#include "framework/prefs/preference_store.h"
#include "framework/prefs/stored_text.h"
#include "network/models/startup_response.h"

#include <cstdio>
#include <cstdlib>
#include <map>

namespace velkor {
namespace {

// Text written from a parsed value must parse back to an equal value. A mismatch aborts, because a
// thrown runtime_error would pass for refused input.
void ReadJson(std::string_view bytes) {
  const Json json = Json::Parse(bytes);
  if (Json::Parse(json.ToText()) != json) std::abort();
}

void ReadDocument(std::string_view bytes) { Read<network::StartUpResponse>(Json::Parse(bytes)); }

void ReadSound(std::string_view bytes) {
  const AudioClip clip("", std::string(bytes));
  detail::VorbisStream stream(bytes);
  if (stream.IsValid() && stream.Channels() <= 2) {
    // The reads start at the beginning, go on where the first ended, jump far ahead and then go
    // back, so that seeking is tried in both directions.
    for (const size_t first : {0, 512, 100'000, 1'000}) stream.Read(first, 512);
  }
  detail::DecodeSound(bytes);
}

void ReadArchive(std::string_view bytes) {
  config::ZipArchive archive{std::string(bytes)};
  for (const char* name : {"Rules/Fox.txt", "Owl.txt"}) archive.Read(name);
}

// Keeps a view and no copy, so the bytes must outlive the store that reads them. What the store
// writes is dropped, and no input affects the next.
struct GivenText final : StoredText {
  explicit GivenText(std::string_view text) : text(text) {}
  std::optional<std::string> Read() override { return std::string(text); }
  void Write(std::string_view) override {}
  void SetAside() override {}
  const std::string_view text;
};

void ReadStoredFile(std::string_view bytes) {
  Logger::Get("STARTUP").SetLevel(LogLevel::Off);
  PreferenceStore(std::make_unique<GivenText>(bytes), std::make_unique<GivenText>("{}")).Load();
}

void ReadWebImage(std::string_view bytes) {
  // When the check throws, the decoder isn't reached, so it gets the images that the check lets
  // through.
  CheckWebImage(bytes);
  DecodeImage(bytes);
}

using Decoder = void (*)(std::string_view bytes);
// The keys are string literals and so end with a null, which the usage text relies on when it
// prints data().
const std::map<std::string_view, Decoder> kDecoders{{"--image", &ReadWebImage},    {"--sound", &ReadSound},
                                                    {"--archive", &ReadArchive},   {"--json", &ReadJson},
                                                    {"--document", &ReadDocument}, {"--stored-file", &ReadStoredFile}};
// Chosen once at the start and then called for each input without a null check.
Decoder decoder = nullptr;

}  // namespace
}  // namespace velkor

// The fuzzer ignores flags with two dashes, and calls these.

extern "C" int LLVMFuzzerInitialize(const int* count, char*** arguments) {
  for (int i = 1; i < *count; ++i) {
    const auto found = velkor::kDecoders.find((*arguments)[i]);
    // With several known flags, the last one wins.
    if (found != velkor::kDecoders.end()) velkor::decoder = found->second;
  }
  if (velkor::decoder) return 0;
  for (const auto& [name, decoder] : velkor::kDecoders) std::fprintf(stderr, "velkor-fuzz %s\n", name.data());
  std::exit(2);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  // Other exceptions, such as a logic_error, leave this function and end the process, so the
  // fuzzer reports them as crashes.
  try {
    velkor::decoder({reinterpret_cast<const char*>(bytes), size});
  } catch (const std::runtime_error&) {  // it has refused the input
  }
  return 0;
}
