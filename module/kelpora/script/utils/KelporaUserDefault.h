// Settings of the fishing game, stored on the device. Most are shared by all players of the device,
// the others are separate for each player:
//   if (!KelporaUserDefault::guideCannon.get()) …
//   KelporaUserDefault::firstFire.set(playerId, true);
#pragma once

#include "module/game/settings/PlayerSettings.h"

struct KelporaUserDefault {
  // --- Guides and tips that were seen ---
  static constexpr Setting<int> newerGuide{"fish_newerGuideShow", -1};    // the step; 9999: done
  static constexpr Setting<bool> guideCannon{"fish_GuideCannon", false};  // the gun's menu
  static constexpr Setting<bool> guideCannonChange{"fish_GuideCannonChange", false};
  static constexpr Setting<bool> everEnterCannonView{"fish_EverEnterCannonView", false};
  static constexpr Setting<bool> clickCannonUnlock{"fish_unlockGuide", false};
  static constexpr Setting<bool> clickLockToolGuide{"fish_LockToolGuide", false};
  // The fury prop.
  static constexpr Setting<bool> clickCrazyToolGuide{"fish_CrazyToolGuide", false};
  // The rules of the bounty.
  static constexpr Setting<bool> wantedGuideFlag{"fish_wantedGuideShow", false};
  // How often the player has used each energy skill, up to 3. Until then a hint is shown.
  static constexpr Setting<int> energySkillHookGuide{"fish_energySkillHookGuide", 0};
  static constexpr Setting<int> energySkillFlashChainGuide{"fish_energySkillFlashChain", 0};
  static constexpr PlayerSetting<bool> firstFire{"FirstFire_"};
  // The lottery for gold fish.
  static constexpr PlayerSetting<bool> firstPhoneChargeGuide{"FirstPhoneCharge_"};
  static constexpr PlayerSetting<bool> firstUnlock{"FirstUnlock_"};

  // Asks before a skill is paid with diamonds.
  static constexpr Setting<bool> noFreeSkillWarning{"fish_noFreeSkillWarning", true};
};
