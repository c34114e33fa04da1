/*
 * Gives the sequencer tests actions that leave a trace in a shared list of notes. The fixture's
 * constructor binds that list in the context and registers the actions under the names the test
 * documents use. Tests then compare the notes to see what ran and in which order.
 */
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {

namespace {

struct NoteParams {
  std::string text;
  float duration = 0;
};
void Describe(Fields& f, NoteParams& p) { f("Text", p.text)("Duration", p.duration); }

using Notes = std::vector<std::string>;

/// Notes its text when its time is over.
class NoteLater final : public SequenceAction {
 public:
  INJECT(NoteLater(NoteParams params, Notes& notes, CoroutineRunner& runner))
      : params_(std::move(params)), notes_(notes), runner_(runner) {}

  void ExecuteInstant() override { notes_.push_back(params_.text); }
  Task<> CoExecute() override {
    // Both the end and the remaining time are in milliseconds, while the runner's clock and
    // Seconds() take seconds.
    ends_ = runner_.Time() * 1000 + params_.duration;
    co_await Seconds(params_.duration / 1000);
    ExecuteInstant();
  }
  int GetDurationRemainingMS() const override { return static_cast<int>(ends_ - runner_.Time() * 1000); }
  // An interrupted action still notes its text, at once instead of at its end.
  Task<> CoInterrupt(TaskHandle) override {
    ExecuteInstant();
    co_return;
  }
  bool CanFastForwardInstant() const override { return true; }

 private:
  NoteParams params_;
  Notes& notes_;
  CoroutineRunner& runner_;
  double ends_ = 0;
};

/// Takes a frame, also when it is fast-forwarded.
class Load final : public SequenceAction {
 public:
  INJECT(Load(NoteParams params, Notes& notes)) : text_(std::move(params.text)), notes_(notes) {}
  Task<> CoExecute() override {
    co_await NextFrame();
    notes_.push_back(text_);
  }

 private:
  std::string text_;
  Notes& notes_;
};

}  // namespace

SequencerTest::SequencerTest() {
  // Actions that ask for Notes& get the fixture's own list through this binding.
  context->AddValueBinding(notes);
  actions.AddInstant("Note", [](Notes& n, const NoteParams& p) { n.push_back(p.text); });
  actions.AddInstant("Fail", [] { throw std::runtime_error("broken"); });
  actions.Add<Load>("Load");
  actions.Add<NoteLater>("NoteLater");
}

}  // namespace velkor::sequencer
