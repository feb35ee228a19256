/*
 * Builds the home page of the room selection: mode cards, a bar on either side, and a quick way
 * into a room. onCreate fills these parts once and then asks the server for red dots. Later
 * changes of the switches or red dots run refreshModes, which works out the state of the cards
 * anew from the stores. The bars have to be filled before showFirstEnterFish or enterBestRoom
 * runs, because both work on rightBar_.
 */
#include "module/kelpora/script/selection/PatternSelectView.h"

#include "engine/node/Actions.h"
#include "engine/ui/Control.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaUI.h"
#include "module/kelpora/script/offers/ActiveItemNode.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/Greeting.h"
#include "module/kelpora/script/selection/LotteryTicketNode.h"
#include "module/kelpora/script/selection/VDQLoadingView.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// One class serves three names because KelporaUI chooses the name of the home view, and the
// constructor takes the layout folder from there too. The initializer registers them at program
// start.
const bool areViewsRegistered = [] {
  for (const char* viewName :
       {"PatternSelectView", "PatternSelectView_UI2", "PatternSelectView_UI3"})
    ViewRegistry::add(__FILE__, viewName, [] { return Ref<ViewBase>(make<PatternSelectView>()); });
  return true;
}();

// These channels hide what isn't open yet.
bool hidesClosedFeatures() {
  const std::string& channel = host().facts.channel;
  return channel == "39301" || channel == "39501";
}

void requestRedDots() {
  // The position in this list plus one is the module number in the request: btnActivity is 1,
  // btnElfTopicActive is 5. Reordering the keys would ask for the wrong modules.
  constexpr const char* kFeatureKeys[] = {"btnActivity", "btnActiveTopic", "btnNewPlayerAct",
                                          "btnTopicSmallActive", "btnElfTopicActive"};
  for (int i = 0; i < int(std::size(kFeatureKeys)); ++i)
    if (!redManager().getRedStateWithKey(kFeatureKeys[i]))
      cmd("query_module_red_info", {{"module", i + 1}});
  cmd("fish_conch_zone_info", {{"gameId", Kelpora::kId}});
}

}  // namespace

PatternSelectView::PatternSelectView()
    : SelectView(KelporaUI::current().folder + "PatternSelectView.csb") {}

void PatternSelectView::onCreate() {
  fillModes();
  addTopBar().setShown("Button_back", !data().games.isSingle());
  createTopBtns(*this, "patternselect/PatternOffers.csb");
  createLeftBtns(*this);
  fillLeftBar();
  fillRightBar();
  pollZones();
  requestRedDots();
  if (config().isFishingOnlyEdition) performWithDelay([] { hall().open("showIndulge"); }, 0.1);
  // The delay of 0 lets onCreate finish before the first window opens. If there are other games,
  // the lobby greets the player instead.
  if (data().games.isSingle()) performWithDelay(showWelcomeWindows, 0);
}

// The controller doesn't come here if the fishing game is the only one: it leaves in its own way
// before it would call this.
void PatternSelectView::back() { mainController().backToHallforOriginal(); }

// Sets a click handler that does nothing while a package is being downloaded.
void PatternSelectView::onClickUnlessDownloading(const Parts& parts, std::string_view button,
                                                 std::function<void()> act) const {
  // The download is checked at the moment of the tap, so the handler needn't be set again when a
  // download starts or ends.
  parts.click(button, SoundCue::Open, [act = std::move(act)] {
    if (!hall().warnIfDownloading()) act();
  });
}

// --- The modes ---

void PatternSelectView::fillModes() {
  onClickUnlessDownloading(*this, "Button_classical",
                           [] { transferView(SelectionPage::Classical); });
  onClickUnlessDownloading(*this, "Button_happy",
                           [] { transferView(SelectionPage::SpecialZones); });
  // A layout can hold several arena buttons of the same name. The parent's name in the path tells
  // them apart, so the parents need different names.
  for (const Node* arenaButton : findAll("Button_sports"))
    onClickUnlessDownloading(*this, arenaButton->getParent()->getName() + "/Button_sports",
                             [] { transferView(SelectionPage::Pvp); });
  onClickUnlessDownloading(*this, "Button_dt", [] {
    if (data().switches.isOn("torpenotreasure"))
      showPopup("popupTreasureHuntCamp");
    else
      newTip("活动尚未开放");
  });
  onClickUnlessDownloading(*this, "Button_specail", checkVDQVersion);

  Node& poolDisplay = part("Node_pool").addChild(make<LotteryTicketNode>());
  poolDisplay.setPosition(0, 0);
  part("Image_hf").runAction(repeatForever(sequence(show(), wait(2), hide(), wait(5))));
  for (Node* cloud : findAll("Node_clond1"))
    cloud->runAction(repeatForever(sequence(moveBy(40, {420, 0}), moveBy(40, {-420, 0}))));
  observe(data().switches.changed, [this](std::string_view) { refreshModes(); });
  observe(redManager().changed, [this](std::string_view) { refreshModes(); });
  refreshModes();
}

// If the small games are switched off, the arena fills their space, too, if the style has such a
// card. Otherwise the card of the small games is locked.
void PatternSelectView::refreshModes() {
  constexpr Vec2 kRedDotOffset{-18, -18};
  const SwitchData& switches = data().switches;
  const bool hasSmallGames = switches.isOn("openBox") || switches.isOn("btnDiggold");
  if (!findAll("Image_jjc2").empty()) {
    setShown("Image_jjc2", !hasSmallGames);
    setShown("Image_jjc", hasSmallGames);
    setShown("Button_specail", hasSmallGames);
  } else {
    // With the small games off, the card disappears on the channels of hidesClosedFeatures.
    // Elsewhere it stays visible, with Image_73 shown, but takes no taps.
    setShown("Button_specail", hasSmallGames || !hidesClosedFeatures());
    setShown("Image_73", !hasSmallGames);
    part<Control>("Button_specail").setEnabled(hasSmallGames);
  }
  setRedDot(part("Button_specail"), redManager().getRedStateWithKey("btnDiggold"), kRedDotOffset);

  constexpr int kRedDotValue = 2;
  const bool isTreasureHuntOpen = switches.isOn("torpenotreasure");
  setShown("Button_dt", isTreasureHuntOpen || !hidesClosedFeatures());
  setShown("Image_soon", !isTreasureHuntOpen);
  // This changes only the look. The button isn't disabled, because its handler in fillModes tells
  // the player that the event isn't open yet.
  part<Control>("Button_dt").setBright(isTreasureHuntOpen);
  setRedDot(part("Button_dt"),
            isTreasureHuntOpen && switches.getFuncsValue("torpenotreasure") == kRedDotValue,
            kRedDotOffset);
}

// --- The bars ---

void PatternSelectView::fillLeftBar() {
  Node& bar = addBar(*this, "patternselect/PatternLeft.csb", Side::Left, {OFFSET_FOR_IPX.x, 0});
  // The handlers below and the delayed hiding of the offer reach the bar through this member, so
  // it is set first.
  leftBar_ = Parts(bar);
  hall().open("showBorn", {{"x", 394}, {"y", 588}, {"width", 440}}, &bar.child("Node_born"));
  bindBar(bar, {{"Button_mail", "btnMail"},
                {"Button_seaTask", "btnSeaTask"},
                {"Button_rank", "btnRank"},
                {"Button_activity", "btnActivity"},
                {"Button_bag", "btnBag"},
                {"Button_competitive", "btnCompetitive"}});
  bindFeature(bar.child("Button_shop"), "btnMall");
  onClickUnlessDownloading(leftBar_, "Button_seaTask", [] {
    redManager().markSeen("btnSeaTask");
    showPopup("popupMaritimeMission");
  });
  onClickUnlessDownloading(leftBar_, "Button_bag", [] { hall().open("showPlayer"); });
  onClickUnlessDownloading(leftBar_, "Button_competitive", [] { showPopup("popupCompetition"); });

  // Styles without offers count as 0 seconds, which hides the badge and starts no timer. With 90
  // seconds left, the badge shows now and is hidden 90 seconds later.
  const int64_t offerSecondsLeft =
      KelporaUI::current().showsOffers ? OfferData::getShopTipSecondsLeft() : 0;
  leftBar_.setShown("Image_offer", offerSecondsLeft > 0);
  if (offerSecondsLeft > 0)
    performWithDelay([this] { leftBar_.setShown("Image_offer", false); }, double(offerSecondsLeft));
}

void PatternSelectView::fillRightBar() {
  Node& bar = addBar(*this, "patternselect/PatternRight.csb", Side::Right, {0, 0});
  rightBar_ = Parts(bar);
  setUpTopicButton(bar.child("Button_activetopic"), EventTopic::Main, "btnActiveTopic");
  setUpTopicButton(bar.child("Button_Topic_s"), EventTopic::Small, "btnTopicSmallActive");
  setUpTopicButton(bar.child("Button_Elf"), EventTopic::Elf, "btnElfTopicActive");
  onClickUnlessDownloading(rightBar_, "Button_play", [this] { enterBestRoom(); });
  // showFirstEnterFish brings up this mask; a tap on it enters at once instead of waiting for the
  // timer.
  rightBar_.click("Image_mask", SoundCue::None, [this] { enterBestRoom(); });
  bar.child("Button_play")
      .runAction(repeatForever(sequence(ease(Ease::SineInOut, scaleTo(0.9, 1.04)),
                                        ease(Ease::SineInOut, scaleTo(0.9, 1)))));
  fillMoreMenu();
}

void PatternSelectView::fillMoreMenu() {
  rightBar_.setShown("Button_keFu", data().switches.isOn("btncustomService"));
  onClickUnlessDownloading(rightBar_, "Button_keFu", [] { hall().open("showService"); });
  // The menu's own visibility is the state, so both buttons can share this handler. Image_more
  // appears with the menu, and a tap on it hides both.
  const auto toggleMoreMenu = ignoreDoubleTap([this] {
    const bool isOpening = !rightBar_.part("Node_more").isVisible();
    rightBar_.setShown("Node_more", isOpening);
    rightBar_.setShown("Image_more", isOpening);
  });
  rightBar_.click("Button_node", SoundCue::Open, toggleMoreMenu);
  rightBar_.click("Image_more", SoundCue::None, toggleMoreMenu);
  Node& moreMenu = rightBar_.part("Node_more");
  bindBar(moreMenu,
          {{"Button_set", "btnSetting"},
           {"Button_notice", ""},
           {"Button_shape", "btnShare"},
           {"Button_exchange", "btnExchangeCode"},
           {"Button_feedback", "btnFeedBack"}},
          [&moreMenu](size_t shownButtonCount) {
            // The width follows the number of visible buttons: 3 give 348 and 5 give 564.
            moreMenu.setContentSize({24 + 108 * float(shownButtonCount), 124});
          });
  onClickUnlessDownloading(rightBar_, "Button_set", [] { showPopup("popupsetting", false); });
  onClickUnlessDownloading(rightBar_, "Button_notice",
                           [] { hall().open("showUpdateTipsLayer", {{"award", true}}); });
}

// --- Directly into a room ---

void PatternSelectView::enterBestRoom() {
  // A tap before the three seconds are over cancels the timer, otherwise the room would be entered
  // a second time.
  if (autoEnterAction_) stopAction(*autoEnterAction_);
  rightBar_.setShown("Image_mask", false);
  quickEnterGame(*this);
}

void PatternSelectView::showFirstEnterFish() {
  soundManager().playEffect("public/res/audio/start_game.mp3");
  rightBar_.setShown("Image_mask", true);
  Node& hand = rightBar_.part("Image_shou");
  hand.setScale(0.01f);
  // The hand pops up from almost nothing to 1.3 and settles at 1, which takes 1.1 seconds, then
  // sways sideways by 18 without end.
  hand.runAction(sequence(ease(Ease::ElasticOut, scaleTo(0.8, 1.3)), scaleTo(0.3, 1),
                          repeatForever(sequence(moveBy(0.4, {18, 0}), moveBy(0.4, {-18, 0})))));
  // Kept so that enterBestRoom can stop it.
  autoEnterAction_ = performWithDelay([this] { enterBestRoom(); }, 3);
}
