#include "module/hall2/script/utils/ChatLine.h"

#include "engine/action/Actions.h"
#include "engine/anim/Animation.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Markup.h"

namespace {

constexpr Color kViolet{170, 0, 255}, kBlue{0, 213, 255}, kYellow{255, 255, 128};

}  // namespace

void writeMessage(RichText& text, const Value& message, float fontSize) {
  const auto add = [&](const std::string& part, Color color) {
    text.addText(part, {.color = color, .fontSize = fontSize});
  };
  const int faceId = int(message["faceId"].toInt());
  const std::string name = message["name"].toText("玩家");
  if (faceId > kExpression) {
    add(name + ": ", {});
    text.addNode(newExpression(faceId - kExpression, 2 * fontSize));
  } else if (faceId > kPhrase) {
    add(name + ": ", {});
    add(data().chat.table["phrases"][faceId - kPhrase - 1].toText(), talkColor(message["color"]));
  } else {
    add("玩家 ", {});
    add(name, kViolet);
    add(" 对 ", kBlue);
    add(message["toPlayerId"].toInt() ? message["toName"].toText() : "系统小美", kYellow);
    add(" 使用了 ", {});
    loadFaces();
    text.addPicture(data().chat.getThing(faceId)["icon"].toText() + ".png",
                    {1.5f * fontSize, 1.5f * fontSize});
  }
}

void writeNotice(RichText& text, const Value& notice, float fontSize) {
  addMarkup(text, notice["text"].toText(),
            {.color = markupColor(notice["color"].toText(), {}), .fontSize = fontSize});
}

void loadFaces() { pictures().loadSheet("exp/exp_plist.plist"); }

Ref<Sprite> newExpression(int number, float size) {
  constexpr double kFrameSeconds = 0.2;
  const int frameCount = int(data().chat.table["expressionFrames"][number - 1].toInt());
  const std::string pattern = textf("exp/bq%d_%%02d.png", number);
  loadFaces();
  auto face = make<Sprite>();
  face->setContentSize({size, size});
  face->runAction(repeatForever(
      animate(make<Animation>(pattern, 1, frameCount, kFrameSeconds, Size{size, size}))));
  return face;
}

Color talkColor(const Value& number) {
  return markupColor(data().chat.table["colors"][number.toInt()]["color"].toText(), {});
}
