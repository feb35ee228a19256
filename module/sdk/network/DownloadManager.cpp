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
  running_[++last_] = {std::move(download), AliveCheck(owner), std::move(done)};
  attempt(last_);
  return last_;
}

void DownloadManager::stopDownload(Id id) {
  const auto found = running_.find(id);
  if (found == running_.end()) return;
  http().cancel(found->second.request);
  scheduler().cancel(found->second.pause);
  running_.erase(found);
}

// Returns null and stops the download if its owner was deleted.
DownloadManager::Running* DownloadManager::wanted(Id id) {
  Running& running = running_.at(id);
  if (running.owner.alive()) return &running;
  stopDownload(id);
  return nullptr;
}

void DownloadManager::attempt(Id id) {
  Running* running = wanted(id);
  if (!running) return;
  const Download& download = running->download;
  const auto progress = [this, id](int64_t received, int64_t total) {
    if (const Running* now = wanted(id); now && now->download.progress)
      now->download.progress(total > 0 ? double(received) * 100 / double(total) : 0);
  };
  running->request = http().send({.url = download.url,
                                  .proxy = util().wapProxy(),
                                  .timeout = download.timeout,
                                  .idleTimeout = download.idleTimeout,
                                  .saveTo = download.path,
                                  .longestBody = download.longest,
                                  .progress = progress},
                                 this, [this, id](const HttpReply& reply) { answered(id, reply); });
}

void DownloadManager::again(Id id, double delay) {
  ++running_[id].times;
  running_[id].pause = scheduler().after(this, delay, [this, id] { attempt(id); });
}

void DownloadManager::answered(Id id, const HttpReply& reply) {
  const Running* running = wanted(id);
  if (!running) return;
  const bool arrived = reply.errorText.empty() && (reply.status == 200 || reply.status == 206);
  const std::string address = split(running->download.url, "?")[0];
  if (!arrived) logWarn("can't download %s: %s", address.c_str(), reply.reason().c_str());
  if (!reply.errorText.empty()) {
    const bool isLeft = running->times < running->download.retry;
    if (isLeft && reply.error != HttpReply::kNotSaved) return again(id, running->download.delay);
    return finish(id, false, {{"curl_code", reply.error}});
  }
  const bool isElsewhere = reply.status == 302 || reply.status == 416;  // may be temporary
  if (isElsewhere && !running->download.missing) return again(id, kRestartDelay);
  finish(id, arrived, arrived ? Value() : Value{{"response_code", reply.status}});
}

void DownloadManager::finish(Id id, bool arrived, const Value& error) {
  const Running ended = std::move(running_[id]);
  running_.erase(id);
  if (!arrived) {
    Value record{{"err_type", kErrorType}, {"url", ended.download.url}};
    record.merge(error);
    host().call("recordUpgradeError", record);
  }
  const bool isMissing = error.has("response_code") && error["response_code"].toInt() < 500;
  if (isMissing && ended.download.missing) return ended.download.missing();
  ended.done(arrived);
}
