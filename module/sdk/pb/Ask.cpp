#include "module/sdk/pb/Ask.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Something turns only when it takes a while.
Weak<Node> cover(const Node& owner) {
  constexpr int kOrder = 996;
  constexpr double kPatience = 10;
  Scene* scene = director().getRunningScene();
  if (!scene) return {};
  Node& mask = scene->addChild(loadLayout("public/res/Wait.csb"), kOrder, "Wait");
  Node& wheel = mask.child("Image_wheel");
  wheel.runAction(sequence(wait(0.4), show()));
  wheel.runAction(repeatForever(rotateBy(1, 360)));
  mask.runAction(sequence(wait(kPatience), removeSelf()));
  mask.scheduleUpdate([&mask, life = Watch(&owner)](double) {
    if (!life.alive()) mask.removeFromParent();
  });
  return &mask;
}

// Not every reply knows each of these fields.
Value given(const Value& reply, std::initializer_list<std::string_view> names) {
  for (const Field& field : reply.fields())
    if (std::ranges::find(names, field.name) != names.end()) return field.value;
  return {};
}

}  // namespace

bool isAgreed(const Value& reply, const Tips& tips) {
  const Value result = given(reply, {"result", "resultId", "isSucc"});
  if (result.isNumber()) {
    const auto tip = tips.find(int(result.toInt()));
    if (tip != tips.end()) newTip(tip->second, 2);
    return result == 0;
  }
  if (result.isNull() || result.toBool()) return true;
  newTip(given(reply, {"msg"}).toText());
  return false;
}

void ask(const Node& owner, std::string_view request, Value record,
         std::function<void(const Value& reply)> done, Tips tips) {
  const auto answered = [covered = cover(owner), done = std::move(done),
                         tips = std::move(tips)](const Value& reply) {
    if (covered) covered->removeFromParent();
    if (isAgreed(reply, tips)) tell(done, reply);
  };
  if (record.isNull()) record = Value::record();
  cmd(request, std::move(record), &owner, answered);
}
