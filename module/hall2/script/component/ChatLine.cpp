/*
 * Turns chat messages and notices into parts of a rich text. The range of a message's faceId
 * decides whether it becomes an animated expression, a phrase or a sentence about a thrown item.
 * Phrases, colours and frame counts come from data().chat.resources, and loadChatPictures() runs
 * before a picture or animation is created.
 */
#include "module/hall2/script/component/ChatLine.h"

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "engine/node/Sprite.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Markup.h"

namespace {

constexpr Color kViolet{170, 0, 255}, kBlue{0, 213, 255}, kYellow{255, 255, 128};

}  // namespace

void appendChatMessage(RichText& text, const Value& message, float fontSize) {
  const auto addText = [&](const std::string& textPart, Color color) {
    text.addText(textPart, {.color = color, .fontSize = fontSize});
  };
  const int faceId = int(message["faceId"].toInt());
  const std::string playerName = message["name"].toText("玩家");
  // The higher offset must be tested first, since an expression's id also exceeds kPhraseOffset.
  // Id 305 is expression 5, 203 is the third phrase, and ids up to 200 are thrown items.
  if (faceId > kExpressionOffset) {
    addText(playerName + ": ", {});
    text.addNode(newExpressionSprite(faceId - kExpressionOffset, 2 * fontSize));
  } else if (faceId > kPhraseOffset) {
    addText(playerName + ": ", {});
    // Phrase ids start at 201 but the list at 0: 203 - 200 - 1 = 2.
    addText(data().chat.resources["phrases"][faceId - kPhraseOffset - 1].toText(),
            chatTextColor(message["color"]));
  } else {
    addText("玩家 ", {});
    addText(playerName, kViolet);
    addText(" 对 ", kBlue);
    // Without a target player, the item was thrown at the system's figure, which has a fixed name.
    addText(message["toPlayerId"].toInt() ? message["toName"].toText() : "系统小美", kYellow);
    addText(" 使用了 ", {});
    loadChatPictures();
    text.addPicture(data().chat.getThrownItem(faceId)["icon"].toText() + ".png",
                    {1.5f * fontSize, 1.5f * fontSize});
  }
}

void appendNotice(RichText& text, const Value& notice, float fontSize) {
  addMarkup(text, notice["text"].toText(),
            {.color = markupColor(notice["color"].toText(), {}), .fontSize = fontSize});
}

void loadChatPictures() { pictures().loadSheet("exp/exp_plist.plist"); }

Ref<Sprite> newExpressionSprite(int number, float size) {
  constexpr double kFrameSeconds = 0.2;
  // Expressions are numbered from 1, the list of frame counts from 0.
  const int frameCount = int(data().chat.resources["expressionFrames"][number - 1].toInt());
  // The doubled percent sign survives this formatting: number 5 gives "exp/bq5_%02d.png", in which
  // the animation then puts the frame number, from 1.
  const std::string pathPattern = textf("exp/bq%d_%%02d.png", number);
  loadChatPictures();
  auto expression = make<Sprite>();
  expression->setContentSize({size, size});
  expression->runAction(repeatForever(
      animate(make<Animation>(pathPattern, 1, frameCount, kFrameSeconds, Size{size, size}))));
  return expression;
}

void warnOfMissingGold() {
  hall().open("showRemindRecharge",
              {{"gold", ChatData::getGoldUseZoneId()}, {"text", "金币不足，本场次发表情需要"}});
}

Color chatTextColor(const Value& colorIndex) {
  return markupColor(data().chat.resources["colors"][colorIndex.toInt()]["color"].toText(), {});
}
