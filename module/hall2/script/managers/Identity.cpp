#include "module/hall2/script/managers/Identity.h"

#include "module/hall2/script/Hall.h"

void askIdentity(const Value& reply, const Object* owner,
                 std::function<void(bool canContinue)> decided) {
  const Value& tag = reply["identityTag"];
  if (tag != RealName::Optional && tag != RealName::Required) return decided(true);
  hall()
      .open("showCertificationLayer", {{"identityTag", tag}})
      ->closed.connect(owner, [decided = std::move(decided), canSkip = tag == RealName::Optional] {
        decided(canSkip);
      });
}
