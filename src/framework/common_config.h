#pragma once

namespace velkor {

/// How the screens are laid out: the same numbers stand in templates and configuration documents.
struct CommonConfig {
  // Render layers.
  static constexpr int kLayerIndexDefault = 0;
  static constexpr int kLayerIndexTransparent = 1;
  static constexpr int kLayerIndexMain = 8;
  static constexpr int kLayerIndexSubView = 9;
  static constexpr int kLayerIndexMenu = 10;
  static constexpr int kLayerIndexMenuTables = 11;
  static constexpr int kLayerIndexSlider = 12;
  static constexpr int kLayerIndexDialog = 13;
  static constexpr int kLayerIndexDialogMask = 14;
  static constexpr int kLayerIndexEffects = 15;
  static constexpr int kLayerIndexTopUi = 16;
  static constexpr int kLayerIndexReelsBackground = 17;
  static constexpr int kLayerIndexPayline = 19;
  static constexpr int kLayerIndexDialogEffects = 24;

  // Masks select layers. Dialogs and what lies behind them are seen through the slider's.
  static constexpr int kLayerMaskMain = 1 << kLayerIndexMain;
  static constexpr int kLayerMaskSubView = 1 << kLayerIndexSubView;
  static constexpr int kLayerMaskMenu = 1 << kLayerIndexMenu;
  static constexpr int kLayerMaskMenuTables = 1 << kLayerIndexMenuTables;
  static constexpr int kLayerMaskSlider = 1 << kLayerIndexSlider;
  static constexpr int kLayerMaskDialog = kLayerMaskSlider;
  static constexpr int kLayerMaskDialogMask = kLayerMaskSlider;

  static constexpr const char* kBundleMain = "main";
  static constexpr const char* kBundleMeta = "meta";

  // Seconds.
  static constexpr float kMenuLoaderMinStartDelay = 2.5f;
  static constexpr float kMenuLoaderMinWaitDelay = 1;

  // Depths, from the camera away from the viewer.
  static constexpr float kZPosCamera = -400;
  static constexpr float kZPosCameraFade = -375;
  static constexpr float kZPosAlert = -100;
  static constexpr float kZPosWaitingAlertBlocking = -100;
  static constexpr float kZPosDialogMask = -25;
  static constexpr float kZPosDialog = 0;
  static constexpr float kZPosWaitingAlertNonBlocking = 25;
  static constexpr float kZPosTransition = 75;
  static constexpr float kZPosPopsicle = 100;
  static constexpr float kZPosMainMenu = 100;
  static constexpr float kZPosMainHudAccumulator = 150;
  static constexpr float kZPosMainHudItem = 175;
  static constexpr float kZPosMainHeaderBar = 200;
  static constexpr float kZPosBonusCelebrationShroud = 225;
  static constexpr float kZPosGameSidebarItem = 250;
  static constexpr float kZPosSpinButton = 250;
  static constexpr float kZPosVideoAdBonus = 260;
  static constexpr float kZPosFreeSpinShroud = 275;
  static constexpr float kZPosPromoBanner = 300;
  static constexpr float kZPosHourlyBonus = 300;
  static constexpr float kZPosCelebrationItem = 325;
  static constexpr float kZPosMainView = 400;
  static constexpr float kZPosSubView = 400;
  static constexpr float kZPosPayline = 430;
  static constexpr float kZPosBackground = 1000;
  static constexpr float kZPosDepthOfField = 1400;

  // Depths of children, relative to the view that they belong to.
  static constexpr float kZPosOffsetPopsicle = -300;
  static constexpr float kZPosOffsetMainMenu = -300;
  static constexpr float kZPosOffsetMainHudAccumulator = -250;
  static constexpr float kZPosOffsetMainHudItem = -225;
  static constexpr float kZPosOffsetMainHeaderBar = -200;
  static constexpr float kZPosOffsetGameSidebarItem = -150;
  static constexpr float kZPosOffsetSpinButton = -150;
  static constexpr float kZPosOffsetVideoAdBonus = -140;
  static constexpr float kZPosOffsetFreeSpinShroud = -125;
  static constexpr float kZPosOffsetPromoBanner = -100;
  static constexpr float kZPosOffsetHourlyBonus = -100;
  static constexpr float kZPosOffsetWaitingAlertBlocking = 0;
  static constexpr float kZPosOffsetCameraFade = 25;
  static constexpr float kZPosOffsetPayline = 30;
  static constexpr float kZPosOffsetWaitingAlertNonBlocking = 125;
  static constexpr float kZPosOffsetMenuTransition = 925;
};

}  // namespace velkor
