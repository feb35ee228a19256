/*
 * Keeps a list of wanted downloads. A timer starts the next one while nothing is being
 * transferred, but a player's wish starts at once and interrupts the others. Transfers report to
 * finish(), which drops the item or moves it to the end for another try.
 */
#include "module/game/controller/DownloadController.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/sdk/util/VQInterface.h"

DownloadController::DownloadController() {
  scheduler().every(this, 30, [this] { startNext(); });
}

void DownloadController::add(Wish wish) {
  // An older wish for the same url is dropped without calling its `done`.
  remove(wish.url);
  items_.push_back({std::move(wish)});
  if (!items_.back().wish.byPlayer) return;
  for (Item& item : items_)
    if (!item.wish.byPlayer) stop(item);
  start(items_.back());
}

void DownloadController::remove(const std::string& url) {
  items_.remove_if([&](Item& item) {
    if (item.wish.url != url) return false;
    stop(item);
    return true;
  });
}

void DownloadController::startNext() {
  constexpr int kWifi = 1;
  if (std::ranges::any_of(items_, [](const Item& item) { return item.transfer; })) return;
  const bool isFree = vqInterface().call("getNetworkType") == kWifi;
  const bool is4G = vqInterface().call("getNetworkName") == "4G";
  const auto next = std::ranges::find_if(
      items_, [=](const Item& item) { return isFree || (is4G && item.wish.on4G); });
  if (next != items_.end()) start(*next);
}

void DownloadController::start(Item& item) {
  const auto& [url, path, byPlayer, on4G, done, progress] = item.wish;
  // A file that already has content counts as arrived. finish() then erases `item`, so callers
  // must not use it after start().
  if (files().size(path) > 0) return finish(url, true);
  item.transfer = downloadManager().startDownload(
      {.url = url, .path = path, .retry = byPlayer ? 2 : 0, .progress = progress}, this,
      [this, url = url](bool arrived) { finish(url, arrived); });
}

void DownloadController::stop(Item& item) {
  downloadManager().stopDownload(std::exchange(item.transfer, 0));
}

// What failed with nobody waiting is tried again, after the others.
void DownloadController::finish(const std::string& url, bool arrived) {
  const auto item = std::ranges::find(items_, url, [](const Item& one) { return one.wish.url; });
  item->transfer = 0;
  if (!arrived && !item->wish.byPlayer) return items_.splice(items_.end(), items_, item);
  // Taken out before the erase destroys it, and called last, so that it can add() wishes again.
  const auto done = std::move(item->wish.done);
  items_.erase(item);
  if (done) done(arrived);
}
