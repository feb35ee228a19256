#include "module/hall2/script/managers/Identity.h"

#include "module/hall2/script/MyApp.h"

void askIdentity(const Value& reply, const Object* owner, std::function<void()> goOn) {
  const Value& tag = reply["identityTag"];
  if (tag != 1 && tag != 2) return goOn();
  ViewBase* form = hall().open("showCertificationLayer", {{"identityTag", tag}});
  if (form && tag == 1) form->closed.connect(owner, std::move(goOn));
}
