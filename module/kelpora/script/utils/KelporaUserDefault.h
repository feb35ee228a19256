// Settings of the fishing game, stored on the device. Most are shared by all players of the device,
// the others are separate for each player:
//   if (!KelporaUserDefault::hasOpenedGunMenu.get()) …
//   KelporaUserDefault::isFirstShotGuideDone.set(playerId, true);
#pragma once

#include "module/game/data/PlayerSettings.h"

struct KelporaUserDefault {
  // --- Guides and tips that were seen ---
  // The last step that was seen; 9999: done.
  static constexpr Setting<int> newcomerGuideStep{"fish_newerGuideShow", -1};
  static constexpr Setting<bool> hasOpenedGunMenu{"fish_GuideCannon", false};
  // The hint that the gun can have other skins.
  static constexpr Setting<bool> hasSeenSkinHint{"fish_GuideCannonChange", false};
  static constexpr Setting<bool> hasOpenedWardrobe{"fish_EverEnterCannonView", false};
  // A tap on the bar that unlocks a cannon level.
  static constexpr Setting<bool> hasTappedUnlockBar{"fish_unlockGuide", false};
  static constexpr Setting<bool> hasSeenLockHint{"fish_LockToolGuide", false};
  static constexpr Setting<bool> hasSeenFuryHint{"fish_CrazyToolGuide", false};
  static constexpr Setting<bool> hasSeenBountyRules{"fish_wantedGuideShow", false};
  // How often the player has used each energy skill, up to 3. Until then a hint is shown.
  static constexpr Setting<int> hookUseCount{"fish_energySkillHookGuide", 0};
  static constexpr Setting<int> lightningUseCount{"fish_energySkillFlashChain", 0};
  static constexpr PlayerSetting<bool> isFirstShotGuideDone{"FirstFire_"};
  // The lottery for gold fish.
  static constexpr PlayerSetting<bool> isLotteryGuideDone{"FirstPhoneCharge_"};
  static constexpr PlayerSetting<bool> isUnlockGuideDone{"FirstUnlock_"};

  // True: a warning is shown before a prop is paid with diamonds.
  static constexpr Setting<bool> asksBeforeDiamondPayment{"fish_noFreeSkillWarning", true};
};
