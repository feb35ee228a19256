// Chat messages and notices that fly over the screen from right to left, on three tracks. Notices
// appear immediately. Players' messages wait for a free track. The game doesn't open it yet.
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Settings.h"

namespace {

// Draws each text on a clone of Image_dm and moves it across one of the track nodes. A notice goes
// directly from showNotice to showText, while a message is stored as a function in
// waitingWriteFunctions_ until showNext takes it, on arrival or when an earlier text has made
// room. Both paths share the isFree flags, which showText clears and its action sets again. With
// the barrage setting off, showText draws nothing and drops what is waiting.
constexpr float kFontSize = 26;

class BarrageView : public ViewBase {
 public:
  BarrageView() : ViewBase("hall2/res/talk/LayerBarrage.csb") {}

 protected:
  void onCreate() override {
    for (const char* name : {"Panel_track1", "Panel_track2", "Panel_track3"})
      tracks_.push_back({&part("Panel_view").child(name)});
    // This is the template for showText. It stays hidden, so each clone has to be made visible.
    setShown("Panel_view/Image_dm", false);
    observe(data().chat.noticeReceived, [this](const Value& notice) { showNotice(notice); });
    observe(data().chat.messageReceived, [this](const Value& message) {
      waitingWriteFunctions_.push_back(
          [message](RichText& text) { writeWithVoice(text, message); });
      // The message just added is the last one, so it is the one shown now.
      if (Track* track = findFreeTrack()) showNext(*track);
    });
    for (const Value& notice : data().login.GetSysNotice()) showNotice(notice);
  }
  void onExit() override { data().chat.clearHistory(); }

 private:
  struct Track {
    Node* node;
    bool isFree = true;
  };
  using WriteFunction = std::function<void(RichText& text)>;

  void showNotice(const Value& notice) {
    Track* track = findFreeTrack();
    showText(track ? *track : tracks_.front(),
             [&](RichText& text) { appendNotice(text, notice, kFontSize); });
  }
  static void writeWithVoice(RichText& text, const Value& message) {
    appendChatMessage(text, message, kFontSize);
    // Phrases are numbered from 1, and their range ends before the expressions. Phrase 1 plays the
    // sound with number 91.
    const int64_t phraseNumber = message["faceId"].toInt() - kPhraseOffset;
    if (phraseNumber > 0 && phraseNumber < kExpressionOffset - kPhraseOffset)
      soundManager().playVoice(
          textf("audio/expression_audio/game_chat_sound_%d.mp3", int(90 + phraseNumber)));
  }

  // The free track with the fewest texts; null if none is free.
  Track* findFreeTrack() {
    Track* bestTrack = nullptr;
    for (Track& track : tracks_)
      if (track.isFree && (!bestTrack || textCount(track) < textCount(*bestTrack)))
        bestTrack = &track;
    return bestTrack;
  }
  static size_t textCount(const Track& track) { return track.node->getChildren().size(); }

  void showNext(Track& track) {
    if (waitingWriteFunctions_.empty()) return;
    // A copy, because pop_back destroys the stored function and showText may clear the rest.
    const WriteFunction write = waitingWriteFunctions_.back();
    waitingWriteFunctions_.pop_back();
    showText(track, write);
  }

  // The track is free again when the text is completely visible and has moved on by its own length.
  void showText(Track& track, const WriteFunction& write) {
    if (!Settings::isChatBarrageOn.get()) return waitingWriteFunctions_.clear();
    const Ref<Node> background = part("Panel_view/Image_dm").clone();
    auto& text = background->addChild(make<RichText>());
    write(text);
    const auto [trackLength, height] = track.node->getContentSize();
    const float width = text.getContentSize().width + 40, speed = trackLength / 10;
    background->setContentSize({width, background->getContentSize().height});
    text.setAnchorPoint({0.5f, 0.5f});
    text.setPosition(width / 2, background->getContentSize().height / 2);
    background->setAnchorPoint({0, 0.5f});
    background->setPosition(trackLength, height / 2);
    background->setVisible(true);
    track.isFree = false;
    // With a track of 1000 and a width of 200, the speed is 100 per second. The first move takes 4
    // seconds, from 1000 to 600, and leaves a gap of 200 behind the text. The second ends at -400,
    // where the text is out of the track.
    background->runAction(sequence(moveBy(2 * width / speed, {-2 * width, 0}), call([this, &track] {
                                     track.isFree = true;
                                     showNext(track);
                                   }),
                                   moveBy(trackLength / speed, {-trackLength, 0}), ::removeSelf()));
    track.node->addChild(background);
  }

  // Filled only in onCreate. Running actions keep references to these elements, so adding tracks
  // later could leave the references dangling.
  std::vector<Track> tracks_;
  // One for each waiting message. The newest is the next one.
  std::vector<WriteFunction> waitingWriteFunctions_;
};

}  // namespace

REGISTER_VIEW(BarrageView);
