#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sounds {

/// One that an instrument plays; times are in seconds.
struct Note {
  std::string_view instrument, pitch;
  double begin, length, loudness;
};

/// A note of a tune: its half tones above C0, and its place in the phrase, in steps.
struct TuneNote {
  int key;
  size_t step;
};

/// A file of content/sound/, whose format docs/sounds.md describes.
class Score {
 public:
  /// Throws `std::runtime_error` where it doesn't understand the text.
  explicit Score(std::string_view text);
  Score(const Score&) = delete;
  Score& operator=(const Score&) = delete;

  std::string_view Level() const { return level_; }
  double Volume() const { return volume_; }
  /// In seconds; 0 for a sound that ends.
  double Loop() const { return loop_; }
  bool IsMusic() const { return level_ == "music" || (level_ == "event" && loop_ >= 5); }
  bool IsMono() const { return isMono_; }

  size_t Versions() const { return versions_; }
  std::vector<Note> Notes(size_t version) const;
  /// What players recognise: the highest notes of each phrase that leads.
  std::vector<std::vector<TuneNote>> Tunes() const;

 private:
  using Words = std::vector<std::string_view>;
  struct Phrase {
    std::string_view instrument;
    double loudness, begin, step;
    std::vector<Words> versions;
  };
  struct Part {
    std::string_view name;
    double seconds;
    std::vector<Phrase> phrases;
  };

  void ReadLine(const Words& words);
  const Part& FindPart(std::string_view name) const;
  /// Those of the parts that sound together, one group after another.
  std::vector<std::vector<const Part*>> PlayedParts() const;

  const std::string text_;  // which all names and notes are in
  std::vector<Part> parts_{{"", 0, {}}};
  Words order_;
  std::string_view level_ = "event";
  double volume_ = 1, loop_ = 0, swell_ = 1;
  bool isMono_ = false;
  size_t versions_ = 1;
};

}  // namespace velkor::sounds
