#include "module/game/others/DownloadController.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/sdk/util/VQInterface.h"

DownloadController::DownloadController() {
  scheduler().every(this, 30, [this] { startNext(); });
}

void DownloadController::add(Wish wish) {
  if (wish.url.empty() || wish.path.empty()) return;
  removeIf([&](const Wish& one) { return one.url == wish.url && one.byPlayer == wish.byPlayer; });
  items_.push_back({std::move(wish)});
  if (!items_.back().wish.byPlayer) return;
  for (Item& item : items_)
    if (!item.wish.byPlayer) stop(item);
  start(items_.back());
}

void DownloadController::remove(const std::string& url) {
  removeIf([&](const Wish& one) { return one.url == url; });
}

void DownloadController::removeIf(const std::function<bool(const Wish&)>& test) {
  items_.remove_if([&](Item& item) {
    if (!test(item.wish)) return false;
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
  if (files().size(path) > 0) return finish(item);
  item.transfer = downloadManager().startDownload(
      {.url = url, .path = path, .retry = byPlayer ? 2 : 0, .progress = progress}, this,
      [this, &item](bool) { finish(item); });
}

void DownloadController::stop(Item& item) {
  downloadManager().stopDownload(std::exchange(item.transfer, 0));
}

// If a download in the background fails, it is tried again after the others. An empty file counts
// as failed.
void DownloadController::finish(const Item& item) {
  const Wish wish = item.wish;
  const bool arrived = files().size(wish.path) > 0;
  removeIf([&](const Wish& one) {
    return one.url == wish.url && (arrived || one.byPlayer == wish.byPlayer);
  });
  if (!arrived && !wish.byPlayer) return items_.push_back({wish});
  if (wish.done) wish.done(arrived);
}
