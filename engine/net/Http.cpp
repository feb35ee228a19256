#include "engine/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Handle.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

using HeaderLines = Handle<curl_slist, curl_slist_free_all>;

// Deletes incomplete downloads of a program that was killed. File times may be slightly behind.
void deleteOldDownloads(const std::string& folder) {
  static const auto startTime =
      std::filesystem::file_time_type::clock::now() - std::chrono::seconds(1);
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(folder, error))
    if (entry.path().extension() == ".part" && entry.last_write_time(error) < startTime)
      std::filesystem::remove(entry, error);
}

HeaderLines headerLines(const std::vector<std::string>& texts) {
  curl_slist* list = nullptr;
  for (const auto& text : texts)
    if (!text.empty()) list = curl_slist_append(list, text.c_str());
  return HeaderLines(list);
}

std::string joinFields(const Value& fields, const char* separator) {
  std::string result;
  for (const auto& field : fields.fields()) {
    if (!result.empty()) result += separator;
    result += urlEncoded(field.name) + "=" + urlEncoded(field.value.toText());
  }
  return result;
}

// The hosts that are contacted without a proxy: those in the environment variable, and this
// computer itself, which a proxy can't reach.
std::string hostsWithoutProxy() {
  const char* value = std::getenv("no_proxy");
  if (!value || !*value) value = std::getenv("NO_PROXY");
  const std::string hosts = value ? value : "";
  return hosts == "*" ? hosts : "localhost,127.0.0.1,::1," + hosts;
}

}  // namespace

struct Http::Shared {
  Handle<CURLM, curl_multi_cleanup> multi{curl_multi_init()};
  Handle<CURLSH, curl_share_cleanup> cookies{curl_share_init()};

  Shared() { curl_share_setopt(cookies.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE); }
};

struct Http::Transfer {
  HttpId id;
  HttpRequest request;
  AliveCheck owner;
  Done done;
  CURLM* multi;
  const double deadline = steadySeconds() + request.timeout;
  double lastByteAt = steadySeconds();
  curl_off_t transferredBytes = 0;  // of bodies, both ways

  Handle<CURL, curl_easy_cleanup> easy{curl_easy_init()};
  Handle<curl_mime, curl_mime_free> formParts;
  HeaderLines headers;

  HttpReply reply;
  int64_t receivedBytes = 0, reportedBytes = 0;
  std::string targetPath, partialPath;  // the file for the body, and its name until it is complete
  std::ofstream file;

  Transfer(HttpId id, HttpRequest request, const Object* owner, Done done, Shared& shared);
  ~Transfer();

  template <class T>
  void set(CURLoption option, T value) {
    curl_easy_setopt(easy.get(), option, value);
  }
  void setBody();

  bool isSaved() const { return !request.saveTo.empty() && reply.status / 100 == 2; }
  // The server has sent an error page instead of the file. It isn't read: it may be long or
  // incomplete.
  bool isErrorPage() const { return !request.saveTo.empty() && reply.status >= 300; }
  bool isTooLong() const { return size_t(receivedBytes) > request.maxBodyBytes; }
  void handleHeader(std::string_view line);
  bool handleBody(std::string_view bytes);
  bool save(std::string_view bytes);
  bool finishFile();
  void fillReply(int error);
  void reportProgress();
  bool hasTimedOut();

  // Callbacks of libcurl. Returning less than the received size ends the transfer.
  static size_t onHeader(char* data, size_t size, size_t count, void* self) {
    static_cast<Transfer*>(self)->handleHeader({data, size * count});
    return size * count;
  }
  static size_t onBody(char* data, size_t size, size_t count, void* self) {
    return static_cast<Transfer*>(self)->handleBody({data, size * count}) ? size * count : 0;
  }
};

Http::Transfer::Transfer(HttpId id, HttpRequest newRequest, const Object* owner, Done done,
                         Shared& shared)
    : id(id),
      request(std::move(newRequest)),
      owner(owner),
      done(std::move(done)),
      multi(shared.multi.get()) {
  // URLs may contain spaces from names of devices and players.
  set(CURLOPT_URL, replaceAll(request.url, " ", "%20").c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_QUICK_EXIT, 1L);  // deleting a request never waits for DNS
  // If a host has several addresses, the first one gets only half of this time.
  set(CURLOPT_CONNECTTIMEOUT_MS, long(std::min(request.idleTimeout, 15.) * 1000));
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_SHARE, shared.cookies.get());
  set(CURLOPT_COOKIEFILE, "");
  set(CURLOPT_HEADERFUNCTION, onHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_WRITEFUNCTION, onBody);
  set(CURLOPT_WRITEDATA, this);

  headers = headerLines(request.headers);
  set(CURLOPT_HTTPHEADER, headers.get());
  if (!request.cookies.empty()) set(CURLOPT_COOKIE, joinFields(request.cookies, "; ").c_str());
  if (!request.proxy.empty()) set(CURLOPT_PROXY, request.proxy.c_str());
  set(CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
  if (request.method == HttpMethod::Post) setBody();
  if (!request.saveTo.empty()) targetPath = files().writableName(request.saveTo);
  curl_multi_add_handle(multi, easy.get());
}

Http::Transfer::~Transfer() {
  curl_multi_remove_handle(multi, easy.get());
  if (partialPath.empty()) return;
  file.close();
  std::remove(partialPath.c_str());
}

void Http::Transfer::setBody() {
  // If a reused connection breaks, libcurl would send the request again.
  set(CURLOPT_FRESH_CONNECT, 1L);
  if (!request.fileField.empty()) {
    formParts.reset(curl_mime_init(easy.get()));
    for (const auto& field : request.form.fields()) {
      auto* part = curl_mime_addpart(formParts.get());
      const auto text = field.value.toText();
      curl_mime_name(part, std::string(field.name).c_str());
      curl_mime_data(part, text.data(), text.size());
    }
    auto* part = curl_mime_addpart(formParts.get());
    curl_mime_name(part, request.fileField.c_str());
    curl_mime_filedata(part, request.filePath.c_str());
    return set(CURLOPT_MIMEPOST, formParts.get());
  }
  if (!request.form.empty()) request.body = joinFields(request.form, "&");
  set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
  set(CURLOPT_POSTFIELDS, request.body.c_str());
}

void Http::Transfer::handleHeader(std::string_view line) {
  if (line.starts_with("HTTP/")) {  // an interim response may have been received before
    reply.headers.clear();
    long status = 0;
    curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
    reply.status = int(status);
  } else if (auto colon = line.find(':'); colon != line.npos) {
    reply.headers[lower(line.substr(0, colon))] = trim(line.substr(colon + 1));
  }
}

bool Http::Transfer::handleBody(std::string_view bytes) {
  if (isErrorPage()) return false;
  receivedBytes += int64_t(bytes.size());
  if (isTooLong()) return false;
  if (isSaved()) return save(bytes);
  reply.body += bytes;
  return true;
}

bool Http::Transfer::save(std::string_view bytes) {
  if (targetPath.empty()) return false;  // the path isn't below the writable folder
  if (partialPath.empty()) {
    const auto folder = targetPath.substr(0, targetPath.rfind('/') + 1);
    files().makeFolder(folder);
    deleteOldDownloads(folder);
    partialPath = targetPath + "." + std::to_string(id) + ".part";
    file.open(partialPath, std::ios::binary);
  }
  return bool(file.write(bytes.data(), std::streamsize(bytes.size())));
}

bool Http::Transfer::finishFile() {
  save({});  // an empty body is a file too
  file.close();
  if (!file || std::rename(partialPath.c_str(), targetPath.c_str()) != 0) return false;
  partialPath.clear();
  return true;
}

void Http::Transfer::fillReply(int error) {
  static_assert(HttpReply::kNotSaved == CURLE_WRITE_ERROR);
  if (isErrorPage()) error = 0;
  if (error == 0 && isSaved() && !finishFile()) error = HttpReply::kNotSaved;
  reply.error = error;
  long sentBytes = 0;
  curl_easy_getinfo(easy.get(), CURLINFO_REQUEST_SIZE, &sentBytes);
  reply.mayHaveArrived = sentBytes > 0;
  if (error == HttpReply::kNotSaved)
    reply.errorText = isTooLong() ? "the response is too long" : "cannot save " + request.saveTo;
  else if (error != 0)
    reply.errorText = curl_easy_strerror(CURLcode(error));
}

void Http::Transfer::reportProgress() {
  if (receivedBytes == reportedBytes) return;
  reportedBytes = receivedBytes;
  curl_off_t total = 0;
  curl_easy_getinfo(easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
  const auto onProgress = request.progress;  // a copy, since it may cancel this request
  if (onProgress && owner.alive())
    guarded([&] { onProgress(reportedBytes, std::max<int64_t>(total, 0)); });
}

bool Http::Transfer::hasTimedOut() {
  curl_off_t uploaded = 0, downloaded = 0;
  curl_easy_getinfo(easy.get(), CURLINFO_SIZE_UPLOAD_T, &uploaded);
  curl_easy_getinfo(easy.get(), CURLINFO_SIZE_DOWNLOAD_T, &downloaded);
  const double now = steadySeconds();
  if (uploaded + downloaded != std::exchange(transferredBytes, uploaded + downloaded))
    lastByteAt = now;
  return now >= deadline || now - lastByteAt >= request.idleTimeout;
}

std::string HttpReply::reason() const {
  return errorText.empty() ? "HTTP status " + std::to_string(status) : errorText;
}

Http::Http() : shared_(std::make_unique<Shared>()) {}
Http::~Http() = default;

HttpId Http::send(HttpRequest request, const Object* owner, Done done) {
  const auto id = ++lastId_;
  transfers_[id] =
      std::make_unique<Transfer>(id, std::move(request), owner, std::move(done), *shared_);
  return id;
}

void Http::cancel(HttpId id) { transfers_.erase(id); }

void Http::poll() {
  std::erase_if(transfers_, [](auto& entry) { return !entry.second->owner.alive(); });
  if (transfers_.empty()) return;

  int remaining = 0;
  curl_multi_perform(shared_->multi.get(), &remaining);
  while (auto* message = curl_multi_info_read(shared_->multi.get(), &remaining)) {
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    finish(transfer->id, message->data.result);
  }
  // The progress callback may send and cancel requests. So the next one is searched by its id.
  for (auto next = transfers_.begin(); next != transfers_.end();) {
    const auto id = next->first;
    if (next->second->hasTimedOut())
      finish(id, CURLE_OPERATION_TIMEDOUT);
    else
      next->second->reportProgress();
    next = transfers_.upper_bound(id);
  }
}

void Http::finish(HttpId id, int error) {
  transfers_.at(id)->reportProgress();
  auto entry = transfers_.extract(id);
  if (!entry || !entry.mapped()->owner.alive()) return;
  auto& transfer = *entry.mapped();
  transfer.fillReply(error);
  if (transfer.done) guarded([&] { transfer.done(transfer.reply); });
}
