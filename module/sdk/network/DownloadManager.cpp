#include "module/sdk/network/DownloadManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "host/Host.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr double kRestartDelay = 10;
constexpr int kErrorType = 7000;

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
  http().cancel(found->second.request);
  scheduler().cancel(found->second.retryTimer);
  downloads_.erase(found);
}

// Returns null and stops the download if its owner was deleted.
DownloadManager::Running* DownloadManager::findWanted(Id id) {
  Running& running = downloads_.at(id);
  if (running.owner.alive()) return &running;
  stopDownload(id);
  return nullptr;
}

void DownloadManager::sendRequest(Id id) {
  Running* running = findWanted(id);
  if (!running) return;
  const Download& download = running->download;
  const auto progress = [this, id](int64_t received, int64_t total) {
    if (const Running* current = findWanted(id); current && current->download.progress)
      current->download.progress(total > 0 ? double(received) * 100 / double(total) : 0);
  };
  running->request =
      http().send({.url = download.url,
                   .proxy = util().wapProxy(),
                   .timeout = download.timeout,
                   .idleTimeout = download.idleTimeout,
                   .saveTo = download.path,
                   .maxBodyBytes = download.maxBytes,
                   .progress = progress},
                  this, [this, id](const HttpReply& reply) { handleReply(id, reply); });
}

void DownloadManager::retryLater(Id id, double delay) {
  ++downloads_[id].retries;
  downloads_[id].retryTimer = scheduler().after(this, delay, [this, id] { sendRequest(id); });
}

void DownloadManager::handleReply(Id id, const HttpReply& reply) {
  const Running* running = findWanted(id);
  if (!running) return;
  const bool arrived = reply.errorText.empty() && (reply.status == 200 || reply.status == 206);
  const std::string baseUrl = split(running->download.url, "?")[0];
  if (!arrived) logWarn("can't download %s: %s", baseUrl.c_str(), reply.reason().c_str());
  if (!reply.errorText.empty()) {
    const bool hasRetriesLeft = running->retries < running->download.maxRetries;
    if (hasRetriesLeft && reply.error != HttpReply::kNotSaved)
      return retryLater(id, running->download.retryDelay);
    return finish(id, false, {{"curl_code", reply.error}});
  }
  const bool mayBeTemporary = reply.status == 302 || reply.status == 416;
  if (mayBeTemporary && !running->download.missing) return retryLater(id, kRestartDelay);
  finish(id, arrived, arrived ? Value() : Value{{"response_code", reply.status}});
}

void DownloadManager::finish(Id id, bool arrived, const Value& error) {
  const Running ended = std::move(downloads_[id]);
  downloads_.erase(id);
  if (!arrived) {
    Value record{{"err_type", kErrorType}, {"url", ended.download.url}};
    record.merge(error);
    host().call("recordUpgradeError", record);
  }
  const bool isMissing = error.has("response_code") && error["response_code"].toInt() < 500;
  if (isMissing && ended.download.missing) return ended.download.missing();
  ended.done(arrived);
}
