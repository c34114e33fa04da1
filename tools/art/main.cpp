// Turns a folder of SVG files into a texture atlas: pages of at most 2048 × 2048 pixels and the table that `Atlas`
// reads.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/json/json.h"
#include "engine/draw/image.h"
#include "tools/art/packing.h"

#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <latch>
#include <regex>

// Handed to posix_spawnp, so that the converters get the environment of this process. POSIX leaves
// its declaration to the program.
extern char** environ;

namespace {

using namespace velkor;
namespace fs = std::filesystem;

constexpr int kPageSide = 2048;
/// Edges are repeated outwards by so many pixels, so that adjacent sprites never bleed in when a sprite is scaled.
constexpr int kEdge = 2;

// ReadDrawings sets the file and the name; Render adds the rest on a worker, or the error is set.
// The width and height are in the units of the SVG, the image in pixels.
struct Drawing {
  fs::path file;
  std::string name;
  float width = 0, height = 0;
  Json border, opaque;
  Image image;
  std::string error;
};

/// Reads the number of the root's attribute: <svg width="180" …>
float ReadSize(const std::string& svg, const char* attribute) {
  // The space before the name keeps "width" from matching within "stroke-width", and the quote
  // right after the digits refuses "180px". That quote has a backslash because a bare one after
  // the parenthesis would end the raw string.
  std::smatch match;
  std::regex pattern(fmt::format(R"(<svg\b[^>]*\s{}="([0-9.]+)\")", attribute));
  if (!std::regex_search(svg, match, pattern)) {
    throw std::runtime_error(fmt::format("the svg element needs a {} in units, without \"px\" or \"%\"", attribute));
  }
  return std::stof(match[1]);
}

/// <svg data-border="left bottom right top" …>, or one number for all.
Json ReadBorder(const std::string& svg) {
  std::smatch match;
  if (!std::regex_search(svg, match, std::regex(R"rx(<svg\b[^>]*\sdata-border="([0-9. ]+)")rx"))) return {};
  Json border = Json::Array();
  std::string list = match[1];
  std::regex number("[0-9.]+");
  for (std::sregex_iterator i(list.begin(), list.end(), number), end; i != end; ++i) border.Append(std::stof(i->str()));
  // "12" becomes 12, 12, 12, 12. Two or three numbers are a mistake, and so is none.
  if (border.Size() == 1) border = Json::Array({border[0], border[0], border[0], border[0]});
  if (border.Size() != 4) throw std::runtime_error("data-border needs one number or four");
  return border;
}

/// The widths of the edges around the largest opaque rectangle. Nothing where that is small.
Json FindOpaque(const Image& image, float scale) {
  // Takes each row as the base of a histogram whose bars are the opaque pixels above it, and looks
  // for the largest rectangle in that. Each column enters and leaves the stack at most once per
  // row, so the time grows with the number of pixels.
  const int width = image.Width(), height = image.Height();
  int left = 0, top = 0, right = 0, bottom = 0;
  std::vector<int> heights(static_cast<size_t>(width) + 1);  // of the opaque pixels above each; 0 after the last
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) heights[x] = image.At(x, y)[3] == 255 ? heights[x] + 1 : 0;
    std::vector<int> rising;  // the columns from which a rectangle could still grow to the right
    for (int x = 0; x <= width; ++x) {
      // A bar that isn't lower than the current one can't go on to the right, so its widest
      // rectangle is known now. It begins after the next bar left on the stack. With heights 2, 3,
      // 1, column 2 closes the 3 (area 3) and then the 2, which reaches back to column 0 (area 4).
      // The 0 after the last column closes what remains.
      while (!rising.empty() && heights[rising.back()] >= heights[x]) {
        const int tall = heights[rising.back()];
        rising.pop_back();
        const int from = rising.empty() ? 0 : rising.back() + 1;
        // On a tie the first one found stays. The right and bottom are exclusive.
        if ((x - from) * tall <= (right - left) * (bottom - top)) continue;
        left = from, right = x, top = y + 1 - tall, bottom = y + 1;
      }
      rising.push_back(x);
    }
  }
  // Small is less than an eighth of the image: of 100 × 80 pixels, 1000 have to be in the
  // rectangle.
  if ((right - left) * (bottom - top) < width * height / 8) return {};
  // Half a pixel less: there, the renderer begins to mix in the next one.
  const auto units = [scale](int pixels) { return (static_cast<float>(pixels) + 0.5f) / scale; };
  // In the order of data-border: left, bottom, right, top. At a scale of 2, three pixels on the
  // left give 3.5 / 2 = 1.75 units.
  return Json::Array({units(left), units(height - bottom), units(width - right), units(top)});
}

// Runs a program found through PATH and waits for it. The arguments point into the command, which
// is a copy of its own and lives until the end.
void Run(std::vector<std::string> command) {
  std::vector<char*> arguments;
  for (std::string& argument : command) arguments.push_back(argument.data());
  arguments.push_back(nullptr);
  pid_t process;
  // Returns the error number itself instead of setting errno.
  int status = posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ);
  if (status != 0) throw std::runtime_error(fmt::format("{} can't be started: {}", command[0], std::strerror(status)));
  // The status is 0 only after a normal exit with code 0, so a program ended by a signal counts as
  // failed, too.
  if (waitpid(process, &status, 0) != process || status != 0) throw std::runtime_error(command[0] + " failed");
}

void Render(Drawing& drawing, float scale, const fs::path& temporary) {
  std::string svg = ReadFile(drawing.file).value();
  drawing.width = ReadSize(svg, "width");
  drawing.height = ReadSize(svg, "height");
  drawing.border = ReadBorder(svg);
  // At least one pixel, as a thin drawing at a small scale would round to 0.
  auto pixels = [scale](float units) { return std::to_string(std::max(1L, std::lround(units * scale))); };
  Run({"rsvg-convert", "--width", pixels(drawing.width), "--height", pixels(drawing.height), "--output",
       temporary.string(), drawing.file.string()});
  // The limit of 2044 leaves room for the repeated edges on both sides, so each drawing fits on an
  // empty page.
  drawing.image = DecodeImage(ReadFile(temporary).value(), kPageSide - 2 * kEdge);
  fs::remove(temporary);
  drawing.opaque = FindOpaque(drawing.image, scale);
}

std::vector<Drawing> ReadDrawings(const fs::path& folder) {
  std::vector<Drawing> drawings;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".svg" || !entry.is_regular_file()) continue;
    Drawing drawing;
    drawing.file = entry.path();
    // The path within the folder, with slashes and without the extension: "icons/star.svg" is the
    // sprite "icons/star".
    drawing.name = entry.path().lexically_relative(folder).replace_extension().generic_string();
    drawings.push_back(std::move(drawing));
  }
  // Directories are listed in no particular order; sorting makes the messages come in the same
  // order on each run.
  std::ranges::sort(drawings, {}, &Drawing::name);
  return drawings;
}

/// All at once; prints what went wrong and answers whether nothing did.
bool RenderAll(std::vector<Drawing>& drawings, float scale, const fs::path& output) {
  // The tasks refer to this latch and to the elements of the vector, so neither may go away or
  // move before the wait is over.
  std::latch rest(static_cast<ptrdiff_t>(drawings.size()));
  Workers workers;
  for (size_t i = 0; i < drawings.size(); ++i) {
    // The index in the name gives each task a temporary file of its own.
    workers.Run([&drawing = drawings[i], scale, &rest, temporary = fmt::format("{}.{}.png", output.string(), i)] {
      try {
        Render(drawing, scale, temporary);
      } catch (const std::exception& error) {
        // Each task writes to its own drawing only, so this needs no lock. An exception must not
        // skip the count below, or the wait would never end.
        drawing.error = error.what();
      }
      rest.count_down();
    });
  }
  rest.wait();
  bool isWhole = true;
  for (const Drawing& drawing : drawings) {
    if (drawing.error.empty()) continue;
    fmt::print(stderr, "{}: {}\n", drawing.file.string(), drawing.error);
    isWhole = false;
  }
  return isWhole;
}

// Points to drawings in the vector given to Pack, which has to outlive the pages and keep its
// size.
struct PackedPage {
  Page places{kPageSide};
  std::vector<std::pair<const Drawing*, Page::Place>> drawings;
};

std::vector<PackedPage> Pack(std::vector<Drawing>& drawings) {
  std::vector<const Drawing*> order;
  for (const Drawing& drawing : drawings) order.push_back(&drawing);
  // The highest first, which suits Page best. The name decides between equal heights, so that the
  // same drawings give the same layout.
  std::ranges::sort(order, std::greater(), [](const Drawing* drawing) {
    return std::pair(drawing->image.Height(), std::string_view(drawing->name));
  });
  std::vector<PackedPage> pages;
  for (const Drawing* drawing : order) {
    auto place = [drawing](PackedPage& page) {
      auto found = page.places.Add(drawing->image.Width() + 2 * kEdge, drawing->image.Height() + 2 * kEdge);
      if (found) page.drawings.emplace_back(drawing, *found);
      return found.has_value();
    };
    // Takes the first page with room; any_of stops there, so a drawing is placed once. Only if all
    // are full does a new page begin.
    if (!std::ranges::any_of(pages, place)) place(pages.emplace_back());
  }
  return pages;
}

Image Paint(const PackedPage& page) {
  // Only as large as what is used, not the full side. The gaps are filled with zeros, which is
  // transparent.
  Image image(page.places.UsedWidth(), page.places.UsedHeight());
  std::ranges::fill(image.Bytes(), 0);
  for (const auto& [drawing, place] : page.drawings) {
    const Image& from = drawing->image;
    for (int y = -kEdge; y < from.Height() + kEdge; ++y) {
      for (int x = -kEdge; x < from.Width() + kEdge; ++x) {
        // Outside the drawing, the nearest pixel within it is taken: columns -2 and -1 repeat
        // column 0. The drawing's own first pixel lands kEdge to the right of and below its place.
        const uint8_t* pixel = from.At(std::clamp(x, 0, from.Width() - 1), std::clamp(y, 0, from.Height() - 1));
        std::copy_n(pixel, 4, image.At(place.x + kEdge + x, place.y + kEdge + y));
      }
    }
  }
  return image;
}

/// Lossless WebP is a third smaller than PNG, and decodes faster. The highest level takes seconds, and a quarter less
/// to download.
void SaveWebP(const Image& image, const fs::path& file) {
  const std::string png = fs::path(file).replace_extension(".png").string();
  SavePng(image, png);
  Run({"cwebp", "-quiet", "-z", "9", png, "-o", file.string()});
  fs::remove(png);
}

void WriteAtlas(const std::vector<PackedPage>& pages, const fs::path& output) {
  Json names = Json::Array(), sprites = Json::Object();
  for (size_t i = 0; i < pages.size(); ++i) {
    std::string name = fmt::format("{}-{}.webp", output.stem().string(), i);
    SaveWebP(Paint(pages[i]), output.parent_path() / name);
    names.Append(name);
    for (const auto& [drawing, place] : pages[i].drawings) {
      // "At" is in pixels and leaves out the repeated edges, while "Size" is in units.
      Json row = Json::Object(
          {{"Page", i},
           {"At", Json::Array({place.x + kEdge, place.y + kEdge, drawing->image.Width(), drawing->image.Height()})},
           {"Size", Json::Array({drawing->width, drawing->height})}});
      row.Set("Border", drawing->border);
      row.Set("Opaque", drawing->opaque);
      sprites.Set(drawing->name, row);
    }
  }
  // The table comes last, when all the pages that it names are there.
  WriteFile(output, Json::Object({{"Pages", names}, {"Sprites", sprites}}).ToText());
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    fmt::print(stderr, "velkor-art <folder with .svg files> <pixels per unit> <table to write, such as Lobby.atlas>\n");
    return 2;
  }
  try {
    fs::path output = arguments[3];
    // Rendering already puts its temporary files here. A bare "Lobby.atlas" has no parent path;
    // the absolute one does.
    fs::create_directories(fs::absolute(output).parent_path());
    std::vector<Drawing> drawings = ReadDrawings(arguments[1]);
    // One failed drawing is enough to write no atlas; the others are still tried, so that all
    // mistakes show at once.
    if (!RenderAll(drawings, std::stof(arguments[2]), output)) return 1;
    WriteAtlas(Pack(drawings), output);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", arguments[3], error.what());
    return 1;
  }
}
