/*
 * Fills the lobby's main screen with its bars, the adverts and pages of game items, and starts the
 * chain of popups. The games are laid out again from the current list when it changes, except
 * during a download. The items belong to the pages, and gameItems_ only refers to them weakly, so
 * that enterGame() can find one by its id. The adverts arrive later from the network, and their
 * panel stays hidden until a picture is there.
 */
#include "module/hall2/script/views/hall/HallView.h"

#include <algorithm>

#include "engine/ui/PageView.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/views/hall/PopupChain.h"
#include "module/public/script/component/PageBar.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/pb/Cmd.h"
#include "module/upgrade/script/views/Sea.h"

REGISTER_VIEW(HallView);

void HallView::onCreate() {
  addChild(makeSea("hall2/res/main/Sea.csb"), -1);
  showBars();
  showAd();
  observe(data().games.changed, [this] {
    if (!hall().downloader) showGames();  // a new list would end the download
  });
  // Comes after the observer above, so that the reply finds it and draws the games.
  if (data().games.getGames().empty()) cmd("games");
  setKeyEnable([] { hall().open("showSet"); });
  // The delay of 0 lets this method finish first, because the popups need the open screen.
  performWithDelay(showPopups, 0);
}

void HallView::onEnter() {
  showGames();
  performWithDelay([] { hall().open("showIndulge"); }, 0.1);
}

void HallView::showBars() {
  hall().open("showBorn", {}, &part("Panel_down"));
  bindFeature(part("btn_shop"), "btnMall");
  createTopBar(*this);
  createTopBtns(*this);
  createBottomBar(*this);
  createLeftBtns(*this);
}

// --- The games: pages of two rows with two games each. A single row uses the full height ---

void HallView::showGames() {
  constexpr size_t kColumns = 2, kGamesPerPage = 4;
  constexpr float kGap = 14, kUpperRowOffset = 28;
  auto& pages = part<PageView>("PageView_games");
  const auto [width, height] = pages.getContentSize();
  const Value& games = data().games.getGames();
  const bool hasTwoRows = games.size() > kColumns;
  // The upper row is a little further to the right.
  const float upperRowOffset = hasTwoRows ? kUpperRowOffset : 0;
  // With a page of 1000 x 600, four games get 479 x 293 each: (1000 - 28 - 14) / 2 and (600 - 14)
  // / 2. Two games get 493 x 600.
  const Size itemSize{(width - upperRowOffset - kGap) / 2,
                      hasTwoRows ? (height - kGap) / 2 : height};
  // The limit is a fraction of the height, so this stays 10 units at any size: 0.02 for a height
  // of 500.
  pages.setMinDragFraction(10 / height);
  pages.clear();
  gameItems_.clear();
  Ref<Node> page;
  for (size_t i = 0; i < games.size(); ++i) {
    if (i % kGamesPerPage == 0) {
      page = make<Node>();
      page->setContentSize({width, height});
      pages.push(page);
    }
    // The row counts on across pages, so the borders repeat after three rows: games 0 and 1 get
    // border 1, games 2 and 3 border 2, 4 and 5 border 3, 6 and 7 border 1 again.
    const size_t row = i / kColumns, column = i % kColumns;
    // Unlike the row, this is the place within the page: game 5 is at 5 % 4 = 1, so it is in the
    // upper row of the second page.
    const bool isUpper = i % kGamesPerPage < kColumns;
    auto& item = page->addChild(make<GameItemView>(games[i], itemSize, int(row % 3) + 1), 0,
                                games[i]["gameName"].toText());
    // In the example above, the second game starts at 28 + 479 + 14 = 521 and ends exactly at
    // 1000. A single row has the full height, so its y is 0.
    item.setPosition((isUpper ? upperRowOffset : 0) + float(column) * (itemSize.width + kGap),
                     isUpper ? height - itemSize.height : 0);
    gameItems_.push_back(&item);
  }
}

// Does nothing if the game isn't in the list. The references are weak, so each is checked before
// use.
void HallView::enterGame(int gameId) {
  for (const auto& item : gameItems_)
    if (item && item->gameId() == gameId) return item->handleTap();
}

// --- The adverts ---

void HallView::showAd() {
  setShown("Panel_notice", false);
  networkHelper().getAdConf(this, [this](const Value& reply) {
    if (reply["adList"].isList()) fillAdvertPages(reply["adList"]);
  });
}

void HallView::fillAdvertPages(const Value& adverts) {
  std::vector<Value> sortedAdverts(adverts.begin(), adverts.end());
  // The highest priority comes first, and adverts with equal priority keep the server's order.
  std::ranges::stable_sort(sortedAdverts, std::greater(),
                           [](const Value& advert) { return advert["priority"].toDouble(); });
  const std::string kPagesPath = "Panel_notice/PageView_1";
  fillList(kPagesPath, "Panel_item", sortedAdverts, [this](Row row, const Value& advert) {
    // Copies the row and the advert, because the picture may arrive after the list has been
    // filled. The first picture that arrives makes the whole panel visible.
    const auto showPicture = [this, row, advert](const std::string& picture) {
      if (picture.empty()) return;
      setShown("Panel_notice", true);
      row.setPicture("Image_item", picture);
      row.click("Image_item",
                [advert] { hall().showAdJump(advert["jump"].toText(), advert["jump_id"]); });
    };
    networkHelper().getAdImage(advert["image"].toText(), &row.node, showPicture);
  });
  auto& pages = part<PageView>(kPagesPath);
  Node& dots = part("Panel_notice/Panel_dian");
  // Three or more adverts start at page 1, which has a neighbour on both sides.
  if (sortedAdverts.size() > 2) {
    pages.turnTo(1, 0);
    newCirclePageBar(pages, dots);
  } else {
    newPageBar(pages, dots);
  }
  schedule([this] { turnAdvertPage(); }, 5);
}

void HallView::turnAdvertPage() {
  auto& pages = part<PageView>("Panel_notice/PageView_1");
  const size_t currentPage = pages.currentIndex();
  // Two pages alternate: 1 - 0 = 1, then 1 - 1 = 0. With more pages it goes on to the next one,
  // and a single page stays.
  if (pages.count() == 2) return pages.turnTo(1 - currentPage);
  if (currentPage + 1 < pages.count()) pages.turnTo(currentPage + 1);
}
