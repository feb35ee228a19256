#include "module/game/others/DownloadController.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/sdk/util/VQInterface.h"

DownloadController::DownloadController() {
  scheduler().every(this, 30, [this] { startNext(); });
}

void DownloadController::add(Wish wish) {
  if (wish.url.empty() || wish.path.empty()) return;
  removeIf(
      [&](const Wish& other) { return other.url == wish.url && other.byPlayer == wish.byPlayer; });
  downloads_.push_back({std::move(wish)});
  if (!downloads_.back().wish.byPlayer) return;
  for (Item& item : downloads_)
    if (!item.wish.byPlayer) stop(item);
  start(downloads_.back());
}

void DownloadController::remove(const std::string& url) {
  removeIf([&](const Wish& other) { return other.url == url; });
}

void DownloadController::removeIf(const std::function<bool(const Wish&)>& test) {
  downloads_.remove_if([&](Item& item) {
    if (!test(item.wish)) return false;
    stop(item);
    return true;
  });
}

void DownloadController::startNext() {
  constexpr int kWifi = 1;
  if (std::ranges::any_of(downloads_, [](const Item& item) { return item.downloadId; })) return;
  const bool isFree = vqInterface().call("getNetworkType") == kWifi;
  const bool is4G = vqInterface().call("getNetworkName") == "4G";
  const auto next = std::ranges::find_if(
      downloads_, [=](const Item& item) { return isFree || (is4G && item.wish.on4G); });
  if (next != downloads_.end()) start(*next);
}

void DownloadController::start(Item& item) {
  const auto& [url, path, byPlayer, on4G, done, progress] = item.wish;
  if (files().size(path) > 0) return finish(item);
  item.downloadId = downloadManager().startDownload(
      {.url = url, .path = path, .maxRetries = byPlayer ? 2 : 0, .progress = progress}, this,
      [this, &item](bool) { finish(item); });
}

void DownloadController::stop(Item& item) {
  downloadManager().stopDownload(std::exchange(item.downloadId, 0));
}

// If a download in the background fails, it is tried again after the others. An empty file counts
// as failed.
void DownloadController::finish(const Item& item) {
  const Wish wish = item.wish;
  const bool arrived = files().size(wish.path) > 0;
  removeIf([&](const Wish& other) {
    return other.url == wish.url && (arrived || other.byPlayer == wish.byPlayer);
  });
  if (!arrived && !wish.byPlayer) return downloads_.push_back({wish});
  if (wish.done) wish.done(arrived);
}
