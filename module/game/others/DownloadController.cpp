/*
 * Downloads files from a queue: urgent ones at once, the others one at a time when a timer finds a
 * suitable network. A downloadId other than 0 marks an entry as running. Every way out of the
 * queue goes through removeIf, which stops a download before its entry is destroyed.
 */
#include "module/game/others/DownloadController.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/sdk/util/VQInterface.h"

DownloadController::DownloadController() {
  scheduler().every(this, 30, [this] { startNext(); });
}

void DownloadController::add(DownloadRequest request) {
  if (request.url.empty() || request.path.empty()) return;
  // A repeated request replaces the earlier one of the same urgency, but an urgent and a
  // background request for one address can both be queued.
  removeIf([&](const DownloadRequest& other) {
    return other.url == request.url && other.isUrgent == request.isUrgent;
  });
  downloads_.push_back({std::move(request)});
  if (!downloads_.back().request.isUrgent) return;
  // Background downloads give way but stay in the queue with downloadId 0, so startNext picks them
  // up later. Other urgent ones go on.
  for (Download& download : downloads_)
    if (!download.request.isUrgent) stop(download);
  start(downloads_.back());
}

void DownloadController::remove(const std::string& url) {
  removeIf([&](const DownloadRequest& other) { return other.url == url; });
}

void DownloadController::removeIf(const std::function<bool(const DownloadRequest&)>& test) {
  downloads_.remove_if([&](Download& download) {
    if (!test(download.request)) return false;
    stop(download);
    return true;
  });
}

void DownloadController::startNext() {
  constexpr int kWifi = 1;
  // While anything is running, urgent or not, no background download is started.
  if (std::ranges::any_of(downloads_, [](const Download& download) { return download.downloadId; }))
    return;
  const bool isWifi = vqInterface().call("getNetworkType") == kWifi;
  const bool is4G = vqInterface().call("getNetworkName") == "4G";
  const auto next = std::ranges::find_if(downloads_, [=](const Download& download) {
    return isWifi || (is4G && download.request.allows4G);
  });
  if (next != downloads_.end()) start(*next);
}

void DownloadController::start(Download& download) {
  const auto& [url, path, isUrgent, allows4G, done, onProgress] = download.request;
  // A file that is already there counts as downloaded. The entry is removed by this call, so
  // nothing may use download afterwards.
  if (files().size(path) > 0) return handleDownloadEnd(download);
  // The callback refers to the entry itself, which therefore must stay at its address while the
  // download runs. Urgent requests get retries here because they aren't queued again after a
  // failure.
  download.downloadId = downloadManager().startDownload(
      {.url = url, .path = path, .maxRetries = isUrgent ? 2 : 0, .onProgress = onProgress}, this,
      [this, &download](bool) { handleDownloadEnd(download); });
}

void DownloadController::stop(Download& download) {
  downloadManager().stopDownload(std::exchange(download.downloadId, 0));
}

// If a download in the background fails, it is tried again after the others. An empty file counts
// as failed.
void DownloadController::handleDownloadEnd(const Download& download) {
  // A copy is needed because removeIf destroys the entry that download refers to.
  const DownloadRequest request = download.request;
  const bool hasArrived = files().size(request.path) > 0;
  removeIf([&](const DownloadRequest& other) {
    // Once the file has arrived, both kinds of request for it are settled. After a failure only
    // the same kind is removed, so a background request outlives a failed urgent one.
    return other.url == request.url && (hasArrived || other.isUrgent == request.isUrgent);
  });
  if (!hasArrived && !request.isUrgent) return downloads_.push_back({request});
  // The queue is already up to date here, so done may add or remove requests. A background request
  // that is queued again doesn't get this call until its file arrives.
  if (request.done) request.done(hasArrived);
}
