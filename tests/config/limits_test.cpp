// What is decoded costs no more than `base/limits.h` allows, whatever its sender claims or packs into it.

#include "base/limits.h"

#include "base/files.h"
#include "base/json/json.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_device.h"
#include "engine/draw/image.h"
#include "tests/support/make_ogg.h"
#include "tests/support/make_wav.h"
#include "tests/support/make_zip.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <ctime>

namespace velkor::config {
namespace {

// PNG stores its lengths and checksums with the most significant byte first: 13 becomes 0, 0, 0,
// 13.
std::string BigEndian(uint32_t number) {
  std::string bytes;
  for (const int shift : {24, 16, 8, 0}) bytes += static_cast<char>(number >> shift);
  return bytes;
}

/// A small image with texts that unpack to 2.4 GB.
std::string MakeImageWithTexts() {
  const std::string text(8 << 20, 'a');
  std::string packed(compressBound(text.size()), '\0');
  uLongf size = packed.size();
  compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
  // The length is given because the literal contains zeros: 4 bytes of type, 7 of keyword, the
  // zero that ends the keyword and the zero that names the compression method make 13.
  std::string chunk("zTXtComment\0\0", 13);
  chunk += packed.substr(0, size);
  // The length in front leaves out the 4 bytes of the type, whereas the checksum behind covers
  // type and data.
  chunk = BigEndian(static_cast<uint32_t>(chunk.size() - 4)) + chunk + BigEndian(Crc32(chunk));
  std::string file = EncodePng(Image(8, 8));
  // The signature takes 8 bytes and the IHDR chunk 25 (length 4, type 4, data 13, checksum 4), so
  // the first place for another chunk is at 33. The 300 chunks are alike, so each can go in at the
  // same place; together they unpack to 300 times 8 MiB.
  constexpr size_t kAfterHead = 33;
  for (int i = 0; i < 300; ++i) file.insert(kAfterHead, chunk);
  return file;
}

/// A small image with 8 GB of zeros behind its pixels.
std::string MakeImageWithLongData() {
  std::string zeros(8 << 20, '\0'), packed(1 << 20, '\0');
  z_stream stream{};
  deflateInit(&stream, Z_BEST_COMPRESSION);
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  std::string data;
  // The first round writes the stream's header and one block, and only notes where they end. The
  // second writes a block that stands alone, because a full flush makes the compressor forget what
  // came before. The data is then the first part and 1000 copies of that block, 1001 times 8 MiB
  // when unpacked. The stream is never finished, so it has no last block and no checksum.
  for (size_t begin = 0; data.empty();) {
    stream.next_in = reinterpret_cast<Bytef*>(zeros.data());
    stream.avail_in = static_cast<uInt>(zeros.size());
    deflate(&stream, Z_FULL_FLUSH);  // what follows can be repeated
    const size_t end = stream.total_out;
    if (begin != 0) {
      data = packed.substr(0, begin);
      for (int i = 0; i < 1000; ++i) data.append(packed, begin, end - begin);
    }
    begin = end;
  }
  deflateEnd(&stream);
  constexpr size_t kAfterHead = 33;
  data = "IDAT" + data;
  // Only the signature and IHDR of the real image are kept. The new IDAT replaces its pixels, and
  // an empty IEND chunk of 12 bytes closes the file.
  return EncodePng(Image(8, 8)).substr(0, kAfterHead) + BigEndian(static_cast<uint32_t>(data.size() - 4)) + data +
         BigEndian(Crc32(data)) + std::string("\0\0\0\0IEND\xAE\x42\x60\x82", 12);
}

/// All differ in letter case only.
std::string MakeObject(uint32_t keys) {
  std::string text = "{";
  for (uint32_t key = 0; key < keys; ++key) {
    text += key == 0 ? "\"" : ",\"";
    // Bit n of the key decides the case of letter n, so key 5 becomes "AbCdefghijklmnopqr". With
    // 18 letters the keys stay distinct up to 262,144 of them.
    for (int bit = 0; bit < 18; ++bit) text += static_cast<char>((key >> bit & 1 ? 'A' : 'a') + bit);
    text += "\":1";
  }
  return text + "}";
}

// The first item is written before the loop, so a count of 0 still gives one item.
std::string MakeArray(size_t items) {
  std::string text = "[0";
  for (size_t i = 1; i < items; ++i) text += ",0";
  return text + "]";
}

// One kind of input: how to make it, how to decode it, and a part of the message expected when it
// is refused.
struct Input {
  const char* name;
  std::function<std::string()> make;
  std::function<void(const std::string&)> decode;
  const char* refusal = "";  // empty when it can be read
};

TEST(LimitsTest, HoldForEveryKindOfInput) {
  const TemporaryFolder folder;
  const auto parse = [](const std::string& text) { Json::Parse(text); };
  const auto hear = [](const std::string& file) { detail::DecodeSound(file); };
  const auto decode = [](const std::string& file) { DecodeImage(file); };
  // Rows without a refusal have to decode without an error. The image with its many packed texts
  // is one of them.
  const Input inputs[] = {{"image", &MakeImageWithTexts, decode},
                          {"image with long data", &MakeImageWithLongData, decode, "go on behind"},
                          {"sound", [] { return MakeWav(400); }, hear, "too long"},
                          {"sound with a small codebook", [] { return MakeOgg(4); }, hear},
                          {"sound with a large codebook", [] { return MakeOgg(20); }, hear, "damaged"},
                          {"sound that uses a codebook often", [] { return MakeOgg(16, 64); }, hear, "damaged"},
                          {"sound whose header is cut", &MakeCutOgg, hear, "damaged"},
                          {"archive", [] { return MakeZip({{"Large", std::string(limits::kFile + 1, '\0')}}); },
                           [](const std::string& file) { ZipArchive(file).Read("Large"); }, "too large"},
                          {"keys", [] { return MakeObject(160'000); }, parse, "too many keys"},
                          {"document", [] { return MakeArray(limits::kJsonValues + 1); }, parse, "more than"},
                          {"stored file", [] { return std::string(); },
                           [&](const std::string&) {
                             // The bytes from make aren't used here. The file grows to one byte
                             // over the limit by resizing, which spares the test from holding that
                             // much in memory.
                             WriteFile(folder / "File", "");
                             std::filesystem::resize_file(folder / "File", limits::kFile + 1);
                             ReadFile(folder / "File");
                           },
                           "File too large"}};
  for (const Input& input : inputs) {
    // Made before the clock starts, so that the cost of building the input doesn't count.
    const std::string bytes = input.make();
    const std::clock_t start = std::clock();  // the processor's time, whatever else the machine does
    std::string refusal;
    // Only runtime errors count as a refusal. Running out of memory throws another type, which
    // leaves the loop and fails the test.
    try {
      input.decode(bytes);
    } catch (const std::runtime_error& error) {
      refusal = error.what();
    }
    // An empty refusal is found in any message, so this check alone would let an unexpected error
    // pass. The next one compares whether both are empty.
    EXPECT_NE(refusal.find(input.refusal), refusal.npos) << input.name << ": " << refusal;
    EXPECT_EQ(refusal.empty(), std::string_view(input.refusal).empty()) << input.name << ": " << refusal;
    // Without the sanitizers they take up to 0.1 s, and took half a minute without these limits.
    EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC) << input.name;
  }
}

}  // namespace
}  // namespace velkor::config
