/*
 * Opens a slot's pay table, and supplies the sequence actions that lay out its pages and let the
 * player turn them. PayTableDialog starts a dialog action if the config has an id, and otherwise
 * shows a prefab from an asset bundle. Within the element, BuildPayTable places and counts the
 * pages, and the actions for dots and arrows build on that count and on the snap view. The arrows
 * don't change the page themselves: they ask the snap view, whose page-changed callback then
 * updates dots and arrows and raises the event.
 */
#include "games/slots/machine/pay_table.h"

#include "base/log/log.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/input/box_collider.h"
#include "engine/templates/fields.h"
#include "framework/source.h"
#include "games/core/i_bet_model.h"
#include "games/core/require_view.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "sequencer/init_data.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/buttons/scaling_button.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"

namespace velkor::slots {

namespace {

constexpr int kMaxPageDots = 24;

struct BuildPayTableParams {
  Vector3 scale;                     // x is the content's width in an authored layout
  std::vector<std::string> targets;  // the scroll view and its content
  std::vector<std::string> args;     // the pages
  std::string type;                  // "Auto" puts the pages one screen width apart
};
// Ties the names used in the document to the members, so a changed string here no longer matches
// the documents written for it.
void Describe(Fields& f, BuildPayTableParams& p) {
  f("Scale", p.scale)("Targets", p.targets)("Args", p.args)("Type", p.type);
}

// Keeps the height that the layout gave.
void SetWidth(AnchoredRectangle& rectangle, float width) { rectangle.SetSize({width, rectangle.Size().y}); }

// Holds what the three actions share from one call to the next: BuildPayTable writes the snap view
// and the page count, and the other two refuse to work without them.
class ElementPayTableDecorator {
 public:
  INJECT(ElementPayTableDecorator(const sequencer::ViewLookup& views, sequencer::IEventExecutor& events,
                                  ui::CameraManager& cameras, Named<Logger, "LUNET"> log))
      : views_(views), events_(events), cameras_(cameras), log_(log) {}

  void BuildPayTable(const BuildPayTableParams& p) {
    GameObject* scrollView = Find(p.targets, 0);
    if (!scrollView) return log_.Error("BuildPayTable: null object at methodParams.Targets[0]");
    const bool isAuto = p.type == "Auto";
    const float pageWidth = cameras_.MainCamera().VisibleSize().x;
    snap_ = scrollView->Require<ui::ScrollViewSnap>();
    // Only the automatic layout fits the scroll view and its touch area to the screen. An authored
    // one keeps its own sizes.
    if (isAuto) {
      SetWidth(scrollView->Require<AnchoredRectangle>(), pageWidth);
      auto& collider = scrollView->Require<BoxCollider>();
      collider.SetSize({pageWidth, collider.Size().y, collider.Size().z});
    }
    scrollView->Require<ScrollRectangle>().SetMovement(ScrollMovement::Elastic);

    GameObject* content = Find(p.targets, 1);
    if (!content) return log_.Error("BuildPayTable: null object at methodParams.Targets[1]");
    auto& contentRectangle = content->Require<AnchoredRectangle>();
    // With a visible width of 10 and four pages, an automatic content is 40 wide. An authored one
    // takes its width from Scale.x.
    SetWidth(contentRectangle, isAuto ? pageWidth * static_cast<float>(p.args.size()) : p.scale.x);
    contentRectangle.SetAnchoredPosition({0, 0});

    std::vector<Ref<GameObject>> pages;
    for (const std::string& path : p.args) {
      GameObject& page = games::RequireView(views_, path);
      const Vector3 authored = page.LocalPosition();
      // The size of the list is the number of pages already placed, so with a width of 10 the
      // pages land at x 5, 15 and 25, each in the middle of its own screen width. Height and depth
      // stay as authored.
      if (isAuto)
        page.SetLocalPosition({pageWidth * (static_cast<float>(pages.size()) + 0.5f), authored.y, authored.z});
      pages.emplace_back(page);
    }
    // Counted before the next line moves the list away.
    pageCount_ = static_cast<int>(pages.size());
    snap_->SetItems(std::move(pages));
    pageChanged_ = snap_->PageChangedAction().AddListener([this](int index) { OnPageChanged(index); });
  }

  void SetPageIndicator(const sequencer::ArgsParams& p) {
    GameObject* dots = Find(p.args, 0);
    if (!dots) return log_.Error("SetPageIndicator: null object at methodParams.Args[0]");
    // The count is also 0 after a BuildPayTable without pages, which gets the same message.
    if (pageCount_ == 0) return log_.Error("BuildPayTable should be called first before calling SetPageIndicator");
    dots_ = dots->Require<ui::CardSliderPageIndicator>();
    dots_->Build(pageCount_, 1, kMaxPageDots);
  }

  void SetLeftRightButton(const sequencer::ArgsParams& p) {
    if (!snap_) return log_.Error("BuildPayTable should be called first before calling SetLeftRightButton");
    // Drops the listeners of an earlier call. Otherwise playing the action twice would leave two
    // on one button, and a press would turn two pages.
    arrows_.Clear();
    // The arguments are the previous button and then the next one; at() throws if either is
    // absent.
    previous_ = WireArrow(p.args.at(0), -1);
    next_ = WireArrow(p.args.at(1), 1);
    UpdateArrows();
  }

 private:
  // A list that is too short gives null, just like a view that isn't found, so callers need one
  // check for both.
  GameObject* Find(const std::vector<std::string>& paths, size_t index) const {
    return index < paths.size() ? views_.GetView(paths[index]) : nullptr;
  }

  ui::ScalingButton& WireArrow(const std::string& path, int delta) {
    auto& button = games::RequireComponent<ui::ScalingButton>(views_, path);
    arrows_ += button.ButtonPressedEvent().AddListener([this, delta] {
      if (snap_) snap_->ApplyPageDelta(delta);
    });
    return button;
  }

  // Pages count from 0 here. Of three pages, page 0 disables the previous button and page 2 the
  // next one, as 2 + 1 isn't below 3; a single page disables both. The buttons may still be unset,
  // because pages can turn before SetLeftRightButton is played.
  void UpdateArrows() const {
    if (previous_) previous_->SetButtonEnabled(page_ > 0);
    if (next_) next_->SetButtonEnabled(page_ + 1 < pageCount_);
  }

  void OnPageChanged(int index) {
    // Stores the new page and subtracts the old one: from page 3 to page 1 the delta is 1 - 3 =
    // -2, which raises the event for the previous page. UpdateArrows below relies on page_ being
    // new already.
    const int delta = index - std::exchange(page_, index);
    // The indicator takes a step, not a page, and counts from 1. If it is on page 2 and the new
    // index is 2, the step is 2 + 1 - 2 = 1.
    if (dots_) dots_->ChangePage(index + 1 - dots_->CurrentPage());
    UpdateArrows();
    events_.DoEvent(delta >= 0 ? "OnMoveToNextPage" : "OnMoveToPreviousPage");
  }

  const sequencer::ViewLookup& views_;
  sequencer::IEventExecutor& events_;
  ui::CameraManager& cameras_;
  Logger& log_;
  Ref<ui::ScrollViewSnap> snap_;
  Ref<ui::CardSliderPageIndicator> dots_;
  Ref<ui::ScalingButton> previous_, next_;
  int pageCount_ = 0, page_ = 0;
  // The subscriptions are declared last and so destroyed first, before the members that their
  // callbacks use.
  Subscription pageChanged_;
  Subscriptions arrows_;
};

}  // namespace

void PayTableDialog::Show() {
  services_.Get<BasicSlotsBILogger>().LogPayTableDialog();
  const BasicSlotsConfig& config = services_.Get<ISource<BasicSlotsConfig>>().Get();
  // The id wins when the config has both an id and a prefab.
  if (!config.paytableId.empty()) {
    const Decimal bet = services_.Get<games::IBetModel>().BetMultiplier();
    sequencer::EventAction action(sequencer::EventActionSystem::Dialog, "LunetDialog", config.paytableId);
    // The bet is captured by value, so the dialog gets the one that was set when Show ran,
    // whenever its parameters are filled in.
    action.initData = std::make_shared<sequencer::InitData>(
        sequencer::InitData{.baseData = [bet](sequencer::EventParams& params) { params.betCredit = bet; }});
    services_.Get<sequencer::IActionRouter>().StartAction(action);
  } else if (config.paytable && config.paytable->prefab) {
    const config::AssetData& prefab = *config.paytable->prefab;
    services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::NONE, prefab.bundle,
                                                                      prefab.asset);
  } else {
    services_.Get<Named<Logger, "OMBRANT">>().Error("The slot's document has neither \"PaytableId\" nor \"Paytable\".");
  }
}

void PaytableBindingModule::OnBind() { Rebind<ElementPayTableDecorator>().ToSelf(); }

void PaytableBindingModule::OnPostBind() {
  // One name stands for all three, since AddPayTableActions adds them together.
  auto& actions = GetInstance<sequencer::EventSequencerActionMap>();
  // Every element has this module, and its document may name it again.
  if (!actions.Contains("BuildPayTable")) AddPayTableActions(actions);
}

// Has to be in this file, because the decorator's type is in the unnamed namespace and can't be
// named elsewhere.
void AddPayTableActions(sequencer::EventSequencerActionMap& actions) {
  using Decorator = ElementPayTableDecorator;
  actions.AddInstant("BuildPayTable", [](Decorator& table, const BuildPayTableParams& p) { table.BuildPayTable(p); });
  actions.AddInstant("SetPageIndicator",
                     [](Decorator& table, const sequencer::ArgsParams& p) { table.SetPageIndicator(p); });
  actions.AddInstant("SetLeftRightButton",
                     [](Decorator& table, const sequencer::ArgsParams& p) { table.SetLeftRightButton(p); });
}

}  // namespace velkor::slots
