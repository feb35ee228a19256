#include "module/hall2/script/utils/ThrownItem.h"

#include "engine/action/Actions.h"
#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/utils/ChatLine.h"

namespace {

// If several items land together, only the first one makes a sound.
void playLanding(int thing) {
  constexpr double kQuiet = 2;
  static double next = 0;
  if (steadySeconds() < next) return;
  next = steadySeconds() + kQuiet;
  soundManager().playEffect(textf("audio/expression_audio/chatface_%d.mp3", thing));
}

}  // namespace

void showThrownItem(Vec2 from, Vec2 to, const Value& line) {
  constexpr double kFlight = 1.2, kLanding = 0.3;
  constexpr float kSize = 80;
  constexpr int kFront = 1000;
  const int id = int(line["faceId"].toInt());
  const Value& thing = ChatData::getThing(id);
  if (!thing) return;
  loadFaces();
  auto& picture = director().getRunningScene()->addChild(
      make<Sprite>(thing["icon"].toText() + ".png"), kFront, "Image_thrown");
  picture.setContentSize({kSize, kSize});
  picture.setPosition(from);
  picture.setFlippedX(to.x < from.x || (to.x == from.x && to.y > from.y));
  picture.runAction(sequence(moveTo(kFlight, to), call([id] { playLanding(id); }),
                             spawn(scaleTo(kLanding, 1.6f), fadeOut(kLanding)), removeSelf()));
}
