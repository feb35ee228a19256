#include "module/sdk/network/DownloadManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "host/Host.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr double kBadStatusRetryDelay = 10;
constexpr int kDownloadErrorType = 7000;

}  // namespace

DownloadManager::Id DownloadManager::startDownload(Download download, const Object* owner,
                                                   std::function<void(bool)> done) {
  downloads_[++lastId_] = {std::move(download), AliveCheck(owner), std::move(done)};
  sendRequest(lastId_);
  return lastId_;
}

void DownloadManager::stopDownload(Id id) {
  const auto found = downloads_.find(id);
  if (found == downloads_.end()) return;
  http().cancel(found->second.requestId);
  scheduler().cancel(found->second.retryTimer);
  downloads_.erase(found);
}

// Returns null and stops the download if its owner was deleted.
DownloadManager::RunningDownload* DownloadManager::findIfOwnerAlive(Id id) {
  RunningDownload& running = downloads_.at(id);
  if (running.owner.isAlive()) return &running;
  stopDownload(id);
  return nullptr;
}

void DownloadManager::sendRequest(Id id) {
  RunningDownload* running = findIfOwnerAlive(id);
  if (!running) return;
  const Download& download = running->download;
  const auto reportProgress = [this, id](int64_t receivedBytes, int64_t totalBytes) {
    if (const RunningDownload* current = findIfOwnerAlive(id);
        current && current->download.onProgress)
      current->download.onProgress(totalBytes > 0 ? double(receivedBytes) * 100 / double(totalBytes)
                                                  : 0);
  };
  running->requestId =
      http().send({.url = download.url,
                   .proxy = util().wapProxy(),
                   .timeout = download.timeout,
                   .idleTimeout = download.idleTimeout,
                   .savePath = download.path,
                   .maxBodyBytes = download.maxBytes,
                   .onProgress = reportProgress},
                  this, [this, id](const HttpReply& reply) { handleReply(id, reply); });
}

void DownloadManager::retryLater(Id id, double delay) {
  ++downloads_[id].retryCount;
  downloads_[id].retryTimer = scheduler().after(this, delay, [this, id] { sendRequest(id); });
}

void DownloadManager::handleReply(Id id, const HttpReply& reply) {
  const RunningDownload* running = findIfOwnerAlive(id);
  if (!running) return;
  const bool isDownloaded = reply.errorText.empty() && (reply.status == 200 || reply.status == 206);
  const std::string baseUrl = split(running->download.url, "?")[0];
  if (!isDownloaded)
    logWarn("can't download %s: %s", baseUrl.c_str(), reply.failureReason().c_str());
  if (!reply.errorText.empty()) {
    const bool hasRetriesLeft = running->retryCount < running->download.maxRetries;
    if (hasRetriesLeft && reply.errorCode != HttpReply::kNotSavedError)
      return retryLater(id, running->download.retryDelay);
    return finish(id, false, {{"curl_code", reply.errorCode}});
  }
  const bool mayBeTemporary = reply.status == 302 || reply.status == 416;
  if (mayBeTemporary && !running->download.onFileMissing)
    return retryLater(id, kBadStatusRetryDelay);
  finish(id, isDownloaded, isDownloaded ? Value() : Value{{"response_code", reply.status}});
}

void DownloadManager::finish(Id id, bool isDownloaded, const Value& errorFields) {
  const RunningDownload endedDownload = std::move(downloads_[id]);
  downloads_.erase(id);
  if (!isDownloaded) {
    Value errorReport{{"err_type", kDownloadErrorType}, {"url", endedDownload.download.url}};
    errorReport.merge(errorFields);
    host().call("recordUpgradeError", errorReport);
  }
  const bool isFileMissing =
      errorFields.has("response_code") && errorFields["response_code"].toInt() < 500;
  if (isFileMissing && endedDownload.download.onFileMissing)
    return endedDownload.download.onFileMissing();
  endedDownload.done(isDownloaded);
}
