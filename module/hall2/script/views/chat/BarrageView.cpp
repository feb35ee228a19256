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

constexpr float kSize = 26;

class BarrageView : public ViewBase {
 public:
  BarrageView() : ViewBase("hall2/res/talk/LayerBarrage.csb") {}

 protected:
  void onCreate() override {
    for (const char* name : {"Panel_track1", "Panel_track2", "Panel_track3"})
      tracks_.push_back({&part("Panel_view").child(name)});
    setShown("Panel_view/Image_dm", false);
    observe(data().chat.notice, [this](const Value& notice) { fly(notice); });
    observe(data().chat.line, [this](const Value& line) {
      waiting_.insert(waiting_.begin(), [line](RichText& text) { writeWithVoice(text, line); });
      if (Track* free = freeTrack()) next(*free);
    });
    for (const Value& notice : data().login.GetSysNotice()) fly(notice);
  }
  void onExit() override { data().chat.clear(); }

 private:
  struct Track {
    Node* node;
    bool free = true;
  };
  using Writer = std::function<void(RichText& text)>;

  void fly(const Value& notice) {
    Track* free = freeTrack();
    run(free ? *free : tracks_.front(), [&](RichText& text) { writeNotice(text, notice, kSize); });
  }
  static void writeWithVoice(RichText& text, const Value& line) {
    writeLine(text, line, kSize);
    const int64_t phrase = line["faceId"].toInt() - kPhrase;
    if (phrase > 0 && phrase < kExpression - kPhrase)
      soundManager().playVoice(
          textf("audio/expression_audio/game_chat_sound_%d.mp3", int(90 + phrase)));
  }

  // The free track with the fewest texts; null if none is free.
  Track* freeTrack() {
    Track* best = nullptr;
    for (Track& track : tracks_)
      if (track.free && (!best || count(track) < count(*best))) best = &track;
    return best;
  }
  static size_t count(const Track& track) { return track.node->getChildren().size(); }

  void next(Track& track) {
    if (waiting_.empty()) return;
    const Writer first = waiting_.front();
    waiting_.erase(waiting_.begin());
    run(track, first);
  }

  // The track is free again when the text is completely visible and has moved on by its own length.
  void run(Track& track, const Writer& write) {
    if (!Settings::barrageOpen.get()) return waiting_.clear();
    const Ref<Node> plate = part("Panel_view/Image_dm").clone();
    auto& text = plate->addChild(make<RichText>());
    write(text);
    const auto [length, height] = track.node->getContentSize();
    const float width = text.getContentSize().width + 40, speed = length / 10;
    plate->setContentSize({width, plate->getContentSize().height});
    text.setAnchorPoint({0.5f, 0.5f});
    text.setPosition(width / 2, plate->getContentSize().height / 2);
    plate->setAnchorPoint({0, 0.5f});
    plate->setPosition(length, height / 2);
    plate->setVisible(true);
    track.free = false;
    plate->runAction(sequence(moveBy(2 * width / speed, {-2 * width, 0}), call([this, &track] {
                                track.free = true;
                                next(track);
                              }),
                              moveBy(length / speed, {-length, 0}), ::removeSelf()));
    track.node->addChild(plate);
  }

  std::vector<Track> tracks_;
  std::vector<Writer> waiting_;  // the next one first
};

}  // namespace

REGISTER_VIEW(BarrageView);
