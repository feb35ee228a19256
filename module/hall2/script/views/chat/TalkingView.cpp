// The chat window: phrases and expressions to send, the history, and settings of BarrageView.
#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Widgets.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Settings.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Shows four pages, one per tab, and fills them when the window opens. Phrases and expressions
// both go through trySend, which sends a number instead of text and shares one waiting time
// between them. The history is built from the chat data, for notices or messages depending on
// showsNotices_, and is rebuilt when a new entry of the shown kind arrives. The last page writes
// to Settings, from where BarrageView and trySend read the values.
class TalkingView : public ViewBase {
 public:
  TalkingView() : ViewBase("hall2/res/talk/LayerTalking.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    showPhrases();
    showExpressions();
    setUpHistory();
    showBarrageSettings();
    const std::vector<std::string> pageNodes{"simple_talklist", "expression_list", "Panel_history",
                                             "Panel_dm"};
    // The names must be in the order of the buttons: Button_l3 has index 2 and shows
    // Panel_history. The tab handler needs its own copy of them, since it is used after onCreate
    // has returned.
    setTabs({"Button_l1", "Button_l2", "Button_l3", "Button_l4"}, [=, this](size_t chosenPage) {
      for (size_t i = 0; i < pageNodes.size(); ++i) setShown(pageNodes[i], i == chosenPage);
    });
  }

 private:
  void showPhrases() {
    fillList("simple_talklist", "talk_item", data().chat.resources["phrases"],
             [this](Row row, const Value& phrase) {
               row.setText("Talk_string", phrase);
               // Row 0 sends kPhraseOffset + 1, which BarrageView reads as phrase 1. The window
               // closes even if the phrase couldn't be sent, unlike after an expression.
               row.click(SoundCue::None, [this, faceId = kPhraseOffset + 1 + row.index] {
                 trySend(int(faceId));
                 close();
               });
             });
  }
  void showExpressions() {
    fillGrid("expression_list", "Panel_eitem", data().chat.resources["expressionFrames"],
             [this](Row row, const Value&) {
               const int expressionNumber = int(row.index) + 1;
               row.part("Node_face").addChild(newExpressionSprite(expressionNumber, 84));
               row.click(SoundCue::None, [this, expressionNumber] {
                 if (trySend(kExpressionOffset + expressionNumber)) close();
               });
             });
  }
  // Sends a phrase or an expression: see ChatLine.h. Returns false if the player has to wait.
  static bool trySend(int faceId) {
    playCue(SoundCue::Click);
    auto& chat = data().chat;
    // The time is in the shared chat data, so opening the window again doesn't shorten the wait.
    // Throws in ExpressionView have a time of their own and don't count here.
    if (steadySeconds() - chat.messageSentAt <= ChatData::kMinRepeatSeconds) {
      newTip("您说话太快了，请休息下在发送");
      return false;
    }
    chat.messageSentAt = steadySeconds();
    // The same command as for a throw, but with toPlayerId 0 instead of a target, and with the
    // chosen color.
    cmd("chat_face",
        {{"faceId", faceId}, {"toPlayerId", 0}, {"color", Settings::vipChatColorIndex.get()}});
    return true;
  }
  void close() {
    performWithDelay([this] { removeSelf(); }, 0.05);
  }

  void setUpHistory() {
    setTabs({"Button_system", "Button_talk"}, [this](size_t tab) {
      // The order matters: showHistory reads showsNotices_, and it stays at the end only if the
      // list is already there, hence the jump before it.
      showsNotices_ = tab == 0;
      part<ListView>("history_scroll").jumpToPercent(100);
      showHistory();
    });
    observe(data().chat.noticeReceived, [this](const Value&) {
      if (showsNotices_) showHistory();
    });
    observe(data().chat.messageReceived, [this](const Value&) {
      if (!showsNotices_) showHistory();
    });
  }
  // The most important notices come first.
  static Value sortedNotices() {
    // Sorts a copy, so the chat data keeps its order. Notices of equal level stay in the order in
    // which they were received.
    const Value& receivedNotices = data().chat.getSystemData();
    std::vector<Value> notices(receivedNotices.begin(), receivedNotices.end());
    std::ranges::stable_sort(notices, {},
                             [](const Value& notice) { return notice["level"].toInt(); });
    return notices;
  }
  // The list stays at the end, unless the player reads older messages.
  void showHistory() {
    constexpr float kHistoryFontSize = 24;
    auto& list = part<ListView>("history_scroll");
    // Has to be measured before the list is filled, because new lines change its inner size. A
    // list that fits without scrolling counts as being at its end.
    const bool isAtEnd =
        list.getInnerSize().height <= list.getContentSize().height || list.getPercent() > 99;
    const auto& chat = data().chat;
    fillList("history_scroll", "Text_line", showsNotices_ ? sortedNotices() : chat.getTextData(),
             [&](Row row, const Value& message) {
               // The cast throws std::bad_cast if Text_line in the layout isn't a RichText.
               auto& text = dynamic_cast<RichText&>(row.node);
               if (!showsNotices_) return appendChatMessage(text, message, kHistoryFontSize);
               const Value& titles = chat.resources["titles"];
               const std::string level = message["level"].toText();
               const Value& title = titles[titles.has(level) ? level : ""];
               text.addText(title["text"].toText() + ": ",
                            {.color = Color::parse(title["color"].toText().c_str()),
                             .fontSize = kHistoryFontSize});
               appendNotice(text, message, kHistoryFontSize);
             });
    if (isAtEnd) list.jumpToPercent(100);
  }

  void showBarrageSettings() {
    // BarrageView reads this setting for each text, so a change counts from the next one.
    setCheckBox("CheckBox_dm", Settings::isChatBarrageOn.get(),
                [](bool isOn) { Settings::isChatBarrageOn.set(isOn); });
    showColors();
  }
  void showColors() {
    fillList("dumaku_list", "Panel_item", data().chat.resources["colors"],
             [this](Row row, const Value& color) {
               // The position in the list is the value that is saved and sent with messages, so
               // reordering the colors would change what a saved choice means.
               const int colorIndex = int(row.index);
               row.setText("Text_info", color["name"]);
               row.part<Label>("Text_info").setTextColor(chatTextColor(colorIndex));
               row.setShown("Image_tip", colorIndex > 0);
               row.setChosen(colorIndex == Settings::vipChatColorIndex.get());
               row.click(SoundCue::None, [this, colorIndex] { chooseColor(colorIndex); });
             });
  }
  void chooseColor(int colorIndex) {
    playCue(SoundCue::Click);
    if (data().player.getMemberInfo().level == 0) return newTip("亲，您还不是会员哟！");
    Settings::vipChatColorIndex.set(colorIndex);
    // Fills the list again to move the mark to the new choice.
    showColors();
  }

  bool showsNotices_ = true;
};

}  // namespace

REGISTER_VIEW(TalkingView);
