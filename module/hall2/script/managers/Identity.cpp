/*
 * Holds back the caller's next step while the identity form is open.
 */
#include "module/hall2/script/managers/Identity.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/PlayerStore.h"

void askIdentityIfRequested(const Value& reply, const Object* owner,
                            std::function<void(bool canContinue)> onIdentityChecked) {
  const Value& identityTag = reply["identityTag"];
  if (identityTag != RealName::Optional && identityTag != RealName::Required)
    return onIdentityChecked(true);
  // The result is fixed by the tag before the form opens, so it doesn't tell whether the player
  // filled anything in.
  hall()
      .open("showCertificationLayer", {{"identityTag", identityTag}})
      ->onClose.connect(
          owner, [onIdentityChecked = std::move(onIdentityChecked),
                  canSkip = identityTag == RealName::Optional] { onIdentityChecked(canSkip); });
}
