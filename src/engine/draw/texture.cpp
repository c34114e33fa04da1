/*
 * Holds a texture's pixels on the CPU until the graphics take them. A texture made from a file
 * starts decoding on a worker at the first IsReady, and later calls collect the result on the
 * asking side. WriteCoverage and the constructors widen one changed rectangle, which TakeChange
 * hands out and empties.
 */
#include "engine/draw/texture.h"

#include "base/async/workers.h"
#include "base/log/log.h"

#include <atomic>

namespace velkor {

// Shared by the texture and its worker job. The job writes image or error first and isDone last;
// the texture reads neither before it has seen isDone.
struct Texture::Decoding {
  Workers& workers;
  std::string file;
  bool hasBegun = false;
  Image image;
  std::string error;
  std::atomic<bool> isDone = false;
};

// The whole area counts as changed from the start, so the first TakeChange covers all of it.
Texture::Texture(ImageSize size) : size_(size), right_(size.width), bottom_(size.height) {}

Texture::Texture(Image image) : Texture(image.Size()) { image_ = std::move(image); }

Texture::Texture(std::string file, Workers& workers) : Texture(ReadImageSize(file)) {
  decoding_ = std::make_shared<Decoding>(workers, std::move(file));
}

void Texture::Decode() {
  decoding_->hasBegun = true;
  // The job holds a weak pointer, so a texture that goes away before the job begins costs no
  // decoding. Once locked, the state outlives the texture until the job ends.
  decoding_->workers.Run([waiting = std::weak_ptr(decoding_)] {
    std::shared_ptr<Decoding> decoding = waiting.lock();
    if (!decoding) return;  // nobody wants it any more
    try {
      decoding->image = DecodeImage(decoding->file);
    } catch (const std::exception& error) {
      decoding->error = error.what();
    }
    // Pairs with the acquire in IsReady, which makes image and error visible to the thread that
    // reads the flag.
    decoding->isDone.store(true, std::memory_order_release);
  });
}

Shared<Texture> Texture::ForCoverage(int width, int height) {
  Shared<Texture> texture(new Texture(ImageSize{width, height}));
  texture->coverage_.resize(static_cast<size_t>(width) * height);
  return texture;
}

Texture::~Texture() = default;

bool Texture::IsReady() {
  if (!decoding_) return !hasFailed_;
  if (!decoding_->hasBegun) Decode();
  if (!decoding_->isDone.load(std::memory_order_acquire)) return false;
  hasFailed_ = !decoding_->error.empty();
  if (hasFailed_) Logger::Get("GRAPHICS").Error("A texture is left out: {}", decoding_->error);
  image_ = std::move(decoding_->image);
  // Without this state, later calls answer from hasFailed_ alone, and a failure is logged once.
  decoding_.reset();
  return !hasFailed_;
}

bool Texture::IsReadyOrUnused() { return (decoding_ && !decoding_->hasBegun) || IsReady(); }

bool Texture::HasFailed() {
  IsReady();
  return hasFailed_;
}

void Texture::WriteCoverage(int x, int y, int width, int height, std::span<const uint8_t> pixels) {
  if (width <= 0 || height <= 0) return;
  if (!IsCoverage() || x < 0 || y < 0 || x + width > Width() || y + height > Height() ||
      pixels.size() < static_cast<size_t>(width) * height) {
    throw std::out_of_range("these pixels don't fit into the texture");
  }
  for (int row = 0; row < height; ++row) {
    std::ranges::copy(pixels.subspan(static_cast<size_t>(row) * width, width),
                      &coverage_[static_cast<size_t>(y + row) * Width() + x]);
  }
  // An empty rectangle lies at 0, 0, and taking the minimum with it would stretch the change to
  // that corner. Columns 10 to 20 followed by 40 to 50 give 10 to 50.
  bool hadChange = right_ > left_;
  left_ = hadChange ? std::min(left_, x) : x;
  top_ = hadChange ? std::min(top_, y) : y;
  right_ = std::max(right_, x + width);
  bottom_ = std::max(bottom_, y + height);
}

std::optional<Texture::Change> Texture::TakeChange() {
  if (right_ <= left_ || !IsReady()) return {};
  Change change{left_, top_, right_ - left_, bottom_ - top_, nullptr, {}};
  left_ = top_ = right_ = bottom_ = 0;
  if (IsCoverage()) {
    change.pixels = &coverage_[static_cast<size_t>(change.y) * Width() + change.x];
  } else {
    // Moved before the pointer is taken, so that pixels points into the image the change itself
    // keeps.
    change.image = std::move(image_);
    change.pixels = change.image.At(0, 0);
  }
  return change;
}

}  // namespace velkor
