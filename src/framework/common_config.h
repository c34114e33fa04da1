/*
 * Holds bundle names, delays and layout depths as compile-time constants, with no state and no
 * functions. A smaller depth is nearer to the camera, which itself stands at -400. The depths come
 * in two groups, absolute ones and offsets for children. Many offsets are the difference between
 * two absolute depths, so the two groups have to be changed together.
 */
#pragma once

namespace velkor {

/// Numbers and names that nothing uses yet. The screens have other depths, in `Viewport/ViewportConfig.json`; the
/// layers are in `RenderLayer`.
struct CommonConfig {
  static constexpr const char* kBundleMain = "main";
  static constexpr const char* kBundleMeta = "meta";

  // Seconds.
  static constexpr float kMenuLoaderMinStartDelay = 2.5f;
  static constexpr float kMenuLoaderMinWaitDelay = 1;

  // Depths, from the camera away from the viewer.
  static constexpr float kZPosCamera = -400;
  // 25 in front of the camera: -400 + 25, the same distance as `kZPosOffsetCameraFade`.
  static constexpr float kZPosCameraFade = -375;
  static constexpr float kZPosAlert = -100;
  // Equal to `kZPosAlert`, so depth alone doesn't decide which of the two is in front.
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
  // Counted from the main view: 400 - 300 gives 100, which is `kZPosMainMenu`. The offsets from
  // here down to `kZPosOffsetHourlyBonus` follow the same sum.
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
  // Counted from `kZPosAlert`: -100 + 125 gives 25, which is `kZPosWaitingAlertNonBlocking`.
  static constexpr float kZPosOffsetWaitingAlertNonBlocking = 125;
  static constexpr float kZPosOffsetMenuTransition = 925;
};

}  // namespace velkor
