/*
 * Writes texts, either at once or by counting from one number to another. A text is bound to a
 * translation key, and then the localizer fills it, or it is unbound and written directly; a
 * direct write comes after the unbinding. The two counting actions differ in where their numbers
 * come from and share the base that adds the tween and formats each step.
 */
#include "base/log/log.h"
#include "config/localizer.h"
#include "engine/text/text.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/tween_action.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::sequencer {

using config::Localizer;

namespace {

// Without isRecursive the result has exactly one text or this throws, so callers may take the
// first element unchecked. With isRecursive it may be empty, and then nothing happens.
std::vector<Text*> FindTexts(const TargetGameObject& target, bool isRecursive) {
  const GameObject& object = target.Get();
  if (isRecursive) return object.GetComponentsInChildren<Text>();
  if (auto* text = object.GetComponent<Text>()) return {text};
  throw InvalidMethodParamsException(fmt::format("'{}' has no text.", target.Path()));
}

/// Stops the text from being updated when the language changes.
void Unbind(const Text& text, const Localizer& localizer) {
  if (localizer.GetLocalizeComponentKey(text.Object()).empty()) return;
  localizer.SetLocalizeComponentAndKey(text.Object(), "");
}

struct SetTextParams : TargetsParams {
  std::string format;
  std::optional<std::string> text;
  std::vector<std::string> args;
  std::vector<TextProperties> texts;  // wordings for one, many and, perhaps, zero
  bool isRecursive = false;
  std::string prefix, suffix, modifier;
};
void Describe(Fields& f, SetTextParams& p) {
  // The cast picks the overload for the inherited targets. Without it the function would call
  // itself without end.
  Describe(f, static_cast<TargetsParams&>(p));
  f("Format", p.format)("Args", p.args)("Text", p.text)("Texts", p.texts)("IsRecursive", p.isRecursive);
  f("Prefix", p.prefix)("Suffix", p.suffix)("Modifier", p.modifier);
}

/// The wording for the number that the first argument is; null when there is none.
const TextProperties* ChooseWording(const SetTextParams& p) {
  const std::optional<Decimal> number = p.args.empty() ? std::nullopt : ParseNumber(p.args[0]);
  if (!number) return nullptr;
  const auto find = [&p](std::string_view key) {
    const auto found = std::ranges::find_if(p.texts, [key](const TextProperties& text) { return text.key == key; });
    return found == p.texts.end() ? nullptr : &*found;
  };
  // The absolute value makes -1 take the wording for one as well.
  if (number->Abs() == 1) return find("One");
  // For 0 the zero wording wins if there is one, otherwise 0 is worded like 5, with the one for
  // many.
  const TextProperties *zero = find("Zero"), *many = find("Many");
  return (*number == 0 && zero) || !many ? zero : many;
}

void SetText(SetTextParams p, const Localizer& localizer, Named<Logger, "OMBRANT"> log) {
  if (const TextProperties* wording = ChooseWording(p)) {
    p.text = wording->text;
    // A wording without arguments of its own keeps those of the action, so the number that chose
    // it can also be shown in it.
    if (!wording->args.empty()) p.args = wording->args;
  }
  const std::vector<FormatArgument> args(p.args.begin(), p.args.end());
  for (const TargetGameObject& target : p.targets) {
    for (Text* text : FindTexts(target, p.isRecursive)) {
      // A text counts as a key only if it has a translation. Otherwise it goes to the next branch
      // and is shown literally, unless there is a format, which comes first there.
      if (p.text && !p.text->empty() && localizer.HasTranslation(*p.text)) {
        localizer.SetLocalizeComponentAndKey(text->Object(), *p.text, args);
        if (p.prefix.empty() && p.suffix.empty() && p.modifier.empty()) continue;
        localizer.SetLocalizeComponentValue(text->Object(), p.prefix, p.suffix, p.modifier);
      } else if (!p.format.empty() || p.text) {
        Unbind(*text, localizer);
        text->SetText(localizer.ReplaceTokens(p.format.empty() ? *p.text : p.format, args));
      } else {
        log->Warn("Text is null in SetTextSequenceAction");
      }
    }
  }
}

/// The first number in a text, as the language writes numbers.
std::optional<Decimal> FindNumber(std::string_view text, const config::NumberFormatConfig& format) {
  // With ',' for thousands and '.' for decimals, "Won 1,234.5!" gives 1234.5: the thousands
  // separator is dropped and the decimal one becomes a '.', whatever the language writes, so that
  // the digits can be parsed.
  std::string digits;
  const auto isDigit = [&text](size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
  // A separator belongs to the number only if a digit follows it. So "5." and "5, then" both give
  // 5, with the punctuation left out. Moves `at` past the separator only on success.
  const auto takeSeparator = [&](size_t& at, std::string_view separator) {
    if (separator.empty() || !text.substr(at).starts_with(separator) || !isDigit(at + separator.size())) return false;
    at += separator.size();
    return true;
  };
  // Digits within markup tags don't count: "<size=20>7" gives 7, not 20.
  bool isInTag = false;
  for (size_t at = 0; at < text.size();) {
    if (text[at] == '<' || text[at] == '>') isInTag = text[at] == '<';
    if (isInTag || !isDigit(at)) {
      ++at;
      continue;
    }
    // The sign must stand directly before the first digit: "-5" gives -5, but "- 5" gives 5.
    if (at > 0 && text[at - 1] == '-') digits = "-";
    bool isFraction = false;
    do {
      digits += text[at++];
      // Once in the fraction no separator is taken any more, so "1.5.2" ends at 1.5.
      if (!isFraction && takeSeparator(at, format.decimalSeparator)) {
        isFraction = true;
        digits += '.';
      } else if (!isFraction) {
        takeSeparator(at, format.thousandsSeparator);
      }
    } while (isDigit(at));
    return Decimal::Parse(digits);
  }
  return std::nullopt;
}

// Reads the number by the format of the current language, so a text still written in another one
// may be read differently. A text without any number throws.
Decimal NumberShownBy(const Text& text, const Localizer& localizer) {
  const auto number = FindNumber(text.GetText(), config::BuiltInNumberFormat(localizer.CurrentLanguageCode()));
  if (number) return *number;
  throw ConfigException(fmt::format("Problem in TweenTextValue: Cannot convert '{}' to an int.", text.GetText()));
}

/// Counts from one number to another in a text. Of several texts, only the first whose number changes counts; the
/// others show theirs at the end.
class CountAction : public TweenAction {
 protected:
  CountAction(CoroutineRunner& runner, float durationMS, std::string textKey, const Localizer& localizer)
      : TweenAction(runner, durationMS), textKey_(std::move(textKey)), localizer_(localizer) {}

  void AddCount(Text& text, const Decimal& from, const Decimal& to) {
    // The exchange runs only if the numbers differ. A text that keeps its number therefore doesn't
    // use up the one place for counting.
    const bool isCounting = from != to && !std::exchange(hasCounting_, true);
    const std::string pattern = textKey_.empty() ? std::string() : localizer_.GetRawTranslation(textKey_);
    // Steps show as many decimals as the more precise end: from 1 to 2.25 they are rounded to two.
    const int decimals = std::max(from.Scale(), to.Scale());
    const auto show = [=, &localizer = localizer_, text = Ref(text)](float progress) {
      // The text may be destroyed while the tween runs, which the Ref shows. Texts that don't
      // count are written once, at progress 1.
      if (!text || (!isCounting && progress < 1)) return;
      const Decimal way = (to - from) * Decimal::FromDouble(progress);
      // From 10 to 20, a progress of 0.3 gives 13. At the end the target number itself is used, so
      // no rounding of the progress can make it miss.
      const Decimal now = progress < 1 ? (from + way).Round(decimals) : to;
      // Without a pattern the number is rounded up to a whole one, at the end too: 2.5 shows as 3.
      // With a pattern it is passed on with its decimals.
      text->SetText(pattern.empty() ? now.Ceiling().ToText() : localizer.ReplaceTokens(pattern, {now}));
    };
    Unbind(text, localizer_);
    AddTween(text.Object(), TweenedValue::Text).Value(0.f, 1, show);
  }
  const std::string& TextKey() const { return textKey_; }
  const Localizer& GetLocalizer() const { return localizer_; }

 private:
  const std::string textKey_;
  const Localizer& localizer_;
  bool hasCounting_ = false;
};

struct TweenTextValueParams : TargetsParams {
  float duration = 0;  // in milliseconds
  bool isRelative = false;
  Decimal startValue, endValue;
  std::string text;
};
void Describe(Fields& f, TweenTextValueParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Duration", p.duration)("IsRelative", p.isRelative)("StartValue", p.startValue)("EndValue", p.endValue);
  f("Text", p.text);
}

class TweenTextValueAction final : public CountAction {
 public:
  // The base is initialised before the members, so it reads the duration and the text before the
  // parameters are moved from.
  INJECT(TweenTextValueAction(TweenTextValueParams params, CoroutineRunner& runner, const Localizer& localizer))
      : CountAction(runner, params.duration, params.text, localizer), params_(std::move(params)) {}

 private:
  void AddTweens() override {
    for (const TargetGameObject& target : params_.targets) {
      Text& text = *FindTexts(target, false)[0];
      // Relative only concerns the start, which is then the number on display. The end value is in
      // both cases the number to arrive at: a text that shows 40, with an end value of 50, counts
      // to 50, not to 90.
      AddCount(text, params_.isRelative ? NumberShownBy(text, GetLocalizer()) : params_.startValue.Round(),
               params_.endValue);
    }
  }

  const TweenTextValueParams params_;
};

struct SetExpressionTextParams : TargetsParams {
  std::string operation;
  std::vector<std::string> args;
  std::string text;
  bool isRecursive = false;
  float duration = 0;  // in milliseconds
};
void Describe(Fields& f, SetExpressionTextParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Operator", p.operation)("Args", p.args)("Text", p.text)("IsRecursive", p.isRecursive)("Duration", p.duration);
}

/// Applies the operator from left to right. Skips arguments that aren't numbers.
Decimal Evaluate(const std::string& operation, const std::vector<std::string>& args) {
  // Without an operator the result is 0, whatever the arguments are. Otherwise the first number
  // starts the result, so "-" with 10, 4 and 3 gives 3, and a single number gives itself. No
  // numbers at all give 0.
  if (operation.empty()) return 0;
  std::optional<Decimal> result;
  for (const std::string& arg : args) {
    const std::optional<Decimal> number = ParseNumber(arg);
    if (!number) continue;
    if (!result) {
      result = number;
    } else if (operation == "+") {
      *result += *number;
    } else if (operation == "-") {
      *result -= *number;
    } else if (operation == "*") {
      *result *= *number;
    } else if (operation == "/") {
      *result /= *number;
    }
  }
  return result.value_or(0);
}

class SetExpressionTextAction final : public CountAction {
 public:
  INJECT(SetExpressionTextAction(SetExpressionTextParams params, CoroutineRunner& runner, const Localizer& localizer))
      : CountAction(runner, params.duration, params.text, localizer), params_(std::move(params)) {}

  /// The text then follows the language.
  void ExecuteInstant() override {
    const Decimal result = Evaluate(params_.operation, params_.args);
    for (const TargetGameObject& target : params_.targets) {
      for (Text* text : FindTexts(target, params_.isRecursive)) {
        if (params_.text.empty()) {
          Unbind(*text, GetLocalizer());
          text->SetText(result.ToText());
        } else {
          // The result becomes the argument of the translation, so the localizer can write it anew
          // with the key.
          GetLocalizer().SetLocalizeComponentAndKey(text->Object(), params_.text, {result});
        }
      }
    }
  }

 private:
  void AddTweens() override {
    const Decimal result = Evaluate(params_.operation, params_.args);
    for (const TargetGameObject& target : params_.targets) {
      Text& text = *FindTexts(target, false)[0];
      // Starts from the number on display, so each target has to show one already; otherwise this
      // throws before any counting begins.
      AddCount(text, NumberShownBy(text, GetLocalizer()), result);
    }
  }

  const SetExpressionTextParams params_;
};

}  // namespace

void AddTextActions(EventSequencerActionMap& actions) {
  actions.AddInstant("SetText", &SetText);
  actions.Add<TweenTextValueAction>("TweenTextValue");
  actions.Add<SetExpressionTextAction>("SetExpressionText");
}

}  // namespace velkor::sequencer
