// Chat messages and notices that fly over the screen from right to left, on three tracks. Notices
// appear immediately. Players' messages wait for a free track.
#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/utils/ChatLine.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Settings.h"

namespace {

constexpr float kFontSize = 26;

class BarrageView : public ViewBase {
 public:
  BarrageView() : ViewBase("hall2/res/talk/LayerBarrage.csb") {}

 protected:
  void onCreate() override {
    for (const char* name : {"Panel_track1", "Panel_track2", "Panel_track3"})
      tracks_.push_back({&part("Panel_view").child(name)});
    setShown("Panel_view/Image_dm", false);
    observe(data().chat.noticeReceived, [this](const Value& notice) { showNotice(notice); });
    observe(data().chat.messageReceived, [this](const Value& message) {
      waitingMessages_.insert(waitingMessages_.begin(),
                              [message](RichText& text) { writeWithVoice(text, message); });
      if (Track* track = findFreeTrack()) showNext(*track);
    });
    for (const Value& notice : data().login.GetSysNotice()) showNotice(notice);
  }
  void onExit() override { data().chat.clear(); }

 private:
  struct Track {
    Node* node;
    bool isFree = true;
  };
  using Writer = std::function<void(RichText& text)>;

  void showNotice(const Value& notice) {
    Track* track = findFreeTrack();
    showText(track ? *track : tracks_.front(),
             [&](RichText& text) { writeNotice(text, notice, kFontSize); });
  }
  static void writeWithVoice(RichText& text, const Value& message) {
    writeMessage(text, message, kFontSize);
    const int64_t phrase = message["faceId"].toInt() - kPhrase;
    if (phrase > 0 && phrase < kExpression - kPhrase)
      soundManager().playVoice(
          textf("audio/expression_audio/game_chat_sound_%d.mp3", int(90 + phrase)));
  }

  // The free track with the fewest texts; null if none is free.
  Track* findFreeTrack() {
    Track* best = nullptr;
    for (Track& track : tracks_)
      if (track.isFree && (!best || textCount(track) < textCount(*best))) best = &track;
    return best;
  }
  static size_t textCount(const Track& track) { return track.node->getChildren().size(); }

  void showNext(Track& track) {
    if (waitingMessages_.empty()) return;
    const Writer write = waitingMessages_.front();
    waitingMessages_.erase(waitingMessages_.begin());
    showText(track, write);
  }

  // The track is free again when the text is completely visible and has moved on by its own length.
  void showText(Track& track, const Writer& write) {
    if (!Settings::barrageOpen.get()) return waitingMessages_.clear();
    const Ref<Node> label = part("Panel_view/Image_dm").clone();
    auto& text = label->addChild(make<RichText>());
    write(text);
    const auto [length, height] = track.node->getContentSize();
    const float width = text.getContentSize().width + 40, speed = length / 10;
    label->setContentSize({width, label->getContentSize().height});
    text.setAnchorPoint({0.5f, 0.5f});
    text.setPosition(width / 2, label->getContentSize().height / 2);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition(length, height / 2);
    label->setVisible(true);
    track.isFree = false;
    label->runAction(sequence(moveBy(2 * width / speed, {-2 * width, 0}), call([this, &track] {
                                track.isFree = true;
                                showNext(track);
                              }),
                              moveBy(length / speed, {-length, 0}), ::removeSelf()));
    track.node->addChild(label);
  }

  std::vector<Track> tracks_;
  std::vector<Writer> waitingMessages_;  // the next one first
};

}  // namespace

REGISTER_VIEW(BarrageView);
