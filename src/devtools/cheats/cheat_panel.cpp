/*
 * Builds the cheat window with a tab bar and one page for each tab, then slides it into place.
 * Build lets each CheatTab add itself through AddTab, which creates the page and ties its
 * visibility to a toggle; switching on one toggle at the end shows the first page. The chosen
 * index lives in CheatPanelMemory, outside the panel, so the next panel opens on the same tab.
 */
#include "devtools/cheats/cheat_panel.h"

#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/animation/tween.h"
#include "engine/gui/input_text.h"
#include "engine/gui/toggle.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "games/core/context/game_engine_sub_view_adapter.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::devtools {
namespace {

constexpr Vector2 kSize{1840, 860};
constexpr float kBelowHud = -70;
constexpr Rectangle kPage{-900, -410, 1800, 660};
// Indices into Tabs(), so they must follow its order.
constexpr size_t kGeneralTab = 0, kSlotsTab = 1;

// The order here is the order in the bar, and CheatPanelMemory::lastTab refers to it by index.
std::array<CheatTab, 12> Tabs() {
  return {GeneralTab(), SlotsTab(), CurrencyTab(), DialogTab(),  GachaTab(),    SocialTab(),
          QuestTab(),   SagaTab(),  BoosterTab(),  CounterTab(), LanguageTab(), DeveloperTab()};
}

}  // namespace

CheatPanel& CheatPanel::Create(Dependencies services) {
  auto& panel = CreateDebugWindow(services, "CheatPanel", kSize, DebugDepth::Panel).AddComponent<CheatPanel>();
  panel.services_ = services;
  // A tab that throws while it is added would leave half a window on screen, so the window is
  // closed before the error goes on.
  try {
    panel.Build();
  } catch (...) {
    panel.Close();
    throw;
  }
  panel.Appear();
  return panel;
}

void CheatPanel::AddChecks(Uses<> context) {
  for (const CheatTab& tab : Tabs()) tab.AddCheck(context.Container());
}

void CheatPanel::Build() {
  DebugForm(Object(), {kPage.Right() - 120, kSize.y / 2 - 20}, 120)
      .AddButton("Close", "Close", [this] { Close(); }, 120);
  GameObject& bar = GetScene().Create("TabBar", &Object());
  bar.AddComponent<ToggleGroup>();
  GetScene().Create("Panels", &bar);
  // The bar is 1800 - 140 = 1660 wide, which leaves room for the Close button of 120 and a gap of
  // 20.
  tabBar_.emplace(bar, Vector2(kPage.x, kSize.y / 2 - 20), kPage.width - 140);

  for (const CheatTab& add : Tabs()) add(services_.Container(), *this);

  std::optional<size_t>& lastTab = services_.Get<CheatPanelMemory>().lastTab;
  const bool isInGame =
      dynamic_cast<games::GameEngineSubViewAdapter*>(services_.Get<ui::IMainController>().GetSubview());
  // All pages start hidden. Switching on the toggle below then runs its listener, which shows the
  // page and stores the index.
  for (GameObject* page : bar.Require("Panels").Children()) page->SetActive(false);
  tabs_.at(lastTab.value_or(isInGame ? kSlotsTab : kGeneralTab))->SetOn(true);
}

void CheatPanel::Appear() {
  const Vector3 place(0, kBelowHud, Object().LocalPosition().z);
  // Starts an eighth of the height lower: 860 / 8 = 107.5, so y goes from -177.5 to -70.
  Object().SetLocalPosition(place + Vector3(0, -kSize.y / 8));
  Tween(Object(), services_.Get<ConfigManager>().Config().dialogScaleInterval, Ease::BackOut)
      .MoveTo(place)
      .Unscaled()
      .Start();
}

DebugForm CheatPanel::AddTab(const std::string& name, std::optional<DebugForm>* header) {
  GameObject& page = GetScene().Create(name, &Object().Require("TabBar/Panels"));
  Toggle& tab = tabBar_->AddToggle("Tabs/" + name, name);
  tab.SetGroup(&Object().Require<ToggleGroup>("TabBar"));
  // The index is taken before the toggle is appended to tabs_, so it equals the toggle's position
  // there.
  Keep(tab.Changed().AddListener([this, &page, index = tabs_.size()](bool isOn) {
    page.SetActive(isOn);
    if (isOn) services_.Get<CheatPanelMemory>().lastTab = index;
  }));
  tabs_.emplace_back(tab);

  Rectangle area = kPage;
  if (header) {
    header->emplace(page, Vector2(area.x, area.Top()), area.width);
    area.height -= DebugForm::kLineHeight + DebugForm::kGap;
  }
  return DebugForm::CreateScrolling(page, area);
}

void CheatPanel::Close() { Object().Destroy(); }

bool CheatPanel::HasInputFocus() const {
  return std::ranges::any_of(Object().GetComponentsInChildren<InputText>(), &InputText::HasFocus);
}

std::function<void()> CheatPanel::Closing(std::function<void()> cheat) {
  // Holds a Ref because the cheat may itself close the panel, after which there is nothing left to
  // close.
  return [panel = Ref<CheatPanel>(*this), cheat = std::move(cheat)] {
    cheat();
    if (panel) panel->Close();
  };
}

void CheatPanel::StartAction(const sequencer::EventAction& action) const {
  services_.Get<sequencer::IActionRouter>().StartAction(action);
}

}  // namespace velkor::devtools
