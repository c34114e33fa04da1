/*
 * Turns the text of a score into timed notes for each version, and into the tunes by which it is
 * recognised. The constructor hands each line to ReadLine, which collects parts, phrases and
 * settings; after that nothing changes, and Notes and Tunes only read. Notes follows the playing
 * order that PlayedParts resolves, while Tunes takes the parts as written, played or not. Names
 * and pitches are views into text_, so a Score must outlive the notes it returns.
 */
#include "tools/sounds/score.h"

#include "base/containers/collections.h"
#include "base/text/text.h"
#include "base/text/utf8.h"
#include "tools/sounds/instruments.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <numeric>
#include <stdexcept>

namespace velkor::sounds {
namespace {

// The number must fill the whole text: "0.5" passes, while "0.5s" and an empty text throw.
double ToNumber(std::string_view text) {
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error(fmt::format("\"{}\" is no number", text));
  return number;
}

/// The same text, whichever editor has written it.
std::string WithPlainBlanks(std::string_view text) {
  std::string plain(WithoutByteOrderMark(text));
  std::ranges::replace_if(plain, [](char c) { return c == '\t' || c == '\r'; }, ' ');
  return plain;
}

}  // namespace

Score::Score(std::string_view text) : text_(WithPlainBlanks(text)) {
  int number = 0;
  for (std::string_view line : Split(text_, '\n')) {
    ++number;
    Words words = Split(line, ' ');
    // Blanks in a row leave empty words, which would shift the keyword and the word counts that
    // ReadLine relies on.
    std::erase(words, "");
    try {
      if (!words.empty() && words[0] != "#") ReadLine(words);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
    }
  }
  // With named parts, the number in a loop line only says that the sound loops. Its length is the
  // sum over the groups: 8 s and 4 s give 12. This waits for the last line because play may name
  // parts that follow it.
  if (parts_.size() > 1 && loop_ > 0) {
    loop_ = 0;
    for (const auto& together : PlayedParts()) loop_ += together[0]->seconds;
  }
}

void Score::ReadLine(const Words& words) {
  if (words[0] == "mono") {
    isMono_ = true;
  } else if (words[0] == "play") {
    order_.insert(order_.end(), words.begin() + 1, words.end());
  } else if (words[0] == "part" && words.size() == 3) {
    parts_.push_back({words[1], ToNumber(words[2]), {}});
  } else if (words[0] == "level" && words.size() == 2) {
    level_ = words[1];
  } else if (words[0] == "volume" && words.size() == 2) {
    volume_ = ToNumber(words[1]);
  } else if (words[0] == "swell" && words.size() == 2) {
    swell_ = ToNumber(words[1]);
  } else if (words[0] == "loop" && words.size() <= 2) {
    loop_ = words.size() == 2 ? ToNumber(words[1]) : 1;
  } else {
    // A keyword with the wrong number of words also ends up here, so "level" alone gets this
    // message.
    if (words.size() < 5) throw std::runtime_error("a phrase needs an instrument, three numbers and notes");
    // One empty version is there from the start, so that back() is valid before any "|".
    Phrase phrase{words[0], ToNumber(words[1]), ToNumber(words[2]), ToNumber(words[3]), {{}}};
    for (size_t i = 4; i < words.size(); ++i) {
      if (words[i] == "|") {
        phrase.versions.emplace_back();
      } else {
        phrase.versions.back().push_back(words[i]);
      }
    }
    // After this many versions all phrases are back at their first: 2 and 3 versions give 6, 2 and
    // 4 give 4.
    versions_ = std::lcm(versions_, phrase.versions.size());
    parts_.back().phrases.push_back(std::move(phrase));
  }
}

const Score::Part& Score::FindPart(std::string_view name) const {
  const auto part = std::ranges::find(parts_, name, &Part::name);
  if (part == parts_.end()) throw std::runtime_error(fmt::format("there is no part \"{}\"", name));
  return *part;
}

std::vector<std::vector<const Score::Part*>> Score::PlayedParts() const {
  std::vector<std::vector<const Part*>> groups;
  for (std::string_view names : order_) {
    auto& group = groups.emplace_back();
    for (std::string_view name : Split(names, '+')) group.push_back(&FindPart(name));
  }
  // Phrases above the first part line belong to the unnamed part of 0 seconds, so here they sound
  // along with the first named one.
  if (order_.empty()) {
    for (const Part& part : parts_) groups.push_back({&part});
  }
  return groups;
}

std::vector<Note> Score::Notes(size_t version) const {
  std::vector<Note> notes;
  double start = 0;
  for (const auto& together : PlayedParts()) {
    for (const Part* part : together) {
      for (const Phrase& phrase : part->phrases) {
        const Words& words = phrase.versions[version % phrase.versions.size()];
        for (size_t i = 0, next = 0; i < words.size(); i = next) {
          // Each "." holds the note for another step: in "c4 . . e4" with steps of 0.25 s, c4
          // lasts 0.75 s and e4 begins there. A "-" ends it and is silent.
          do ++next;
          while (next < words.size() && words[next] == ".");
          if (words[i] == "." || words[i] == "-") continue;
          const double begin = start + phrase.begin + phrase.step * static_cast<double>(i);
          for (std::string_view pitch : Split(words[i], '+')) {
            notes.push_back(
                {phrase.instrument, pitch, begin, phrase.step * static_cast<double>(next - i), phrase.loudness});
          }
        }
      }
    }
    // The first part of a group decides when the next group starts, even if another one is longer.
    start += together[0]->seconds;
  }
  const double last = notes.empty() ? 0 : std::ranges::max(notes, {}, &Note::begin).begin;
  for (Note& note : notes) {
    // The factor goes from swell_ at time 0 to 1 at the last beginning: with 0.25, a note halfway
    // gets 0.5. If all begin at 0, there is nothing to divide by and loudness stays.
    if (last > 0) note.loudness *= std::pow(swell_, 1 - note.begin / last);
  }
  return notes;
}

std::vector<std::vector<TuneNote>> Score::Tunes() const {
  constexpr double kLeads = 0.45;
  constexpr std::array<std::string_view, 4> kWithoutPitch{"drum", "coin", "wind", "rustle"};
  std::vector<std::vector<TuneNote>> tunes;
  for (const Part& part : parts_) {
    for (const Phrase& phrase : part.phrases) {
      if (phrase.loudness < kLeads || Contains(kWithoutPitch, phrase.instrument)) continue;
      for (const Words& words : phrase.versions) {
        std::vector<TuneNote>& tune = tunes.emplace_back();
        for (size_t step = 0; step < words.size(); ++step) {
          if (words[step] == "." || words[step] == "-") continue;
          int highest = 0;
          for (std::string_view note : Split(words[step], '+')) highest = std::max(highest, KeyOf(note));
          // Steps count holds and rests too, so the rhythm is kept: "c4 . e4" gives steps 0 and 2.
          tune.push_back({highest, step});
        }
      }
    }
  }
  return tunes;
}

}  // namespace velkor::sounds
