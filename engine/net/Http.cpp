/*
 * Runs HTTP requests with libcurl's multi interface, without blocking the program. send() creates
 * a Transfer, which hands the request to libcurl, but data flows only during poll(), so this must
 * be called regularly. There libcurl passes headers and body to the Transfer, which collects them
 * in its reply or in a partial file. finish() takes the Transfer out of the map, completes the
 * reply and calls Done. Destroying a Transfer stops it and deletes its incomplete file. Callbacks
 * may send and cancel requests, so ids are kept across them, not iterators.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>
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
  // Set at the first call, which appendToFile() makes before it opens its file. So the partial
  // files of this process are newer and stay.
  static const auto programStartedAt =
      std::filesystem::file_time_type::clock::now() - std::chrono::seconds(1);
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(folder, error))
    if (entry.path().extension() == ".part" && entry.last_write_time(error) < programStartedAt)
      std::filesystem::remove(entry, error);
}

HeaderLines headerLines(const std::vector<std::string>& lines) {
  curl_slist* list = nullptr;
  for (const auto& line : lines)
    if (!line.empty()) list = curl_slist_append(list, line.c_str());
  return HeaderLines(list);
}

std::string joinEncodedFields(const Value& fields, const char* separator) {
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
  // The lower-case variable takes precedence; an empty one counts as not set.
  const char* environmentValue = std::getenv("no_proxy");
  if (!environmentValue || !*environmentValue) environmentValue = std::getenv("NO_PROXY");
  const std::string hosts = environmentValue ? environmentValue : "";
  // libcurl takes "*" as all hosts only if it stands alone, so nothing is put before it.
  return hosts == "*" ? hosts : "localhost,127.0.0.1,::1," + hosts;
}

}  // namespace

// Shared by the transfers, so a cookie from one response is sent with later requests. It must
// outlive them, since their destructors use multiHandle. The share has no lock functions, so it
// must stay in one thread.
struct Http::CurlHandles {
  Handle<CURLM, curl_multi_cleanup> multiHandle{curl_multi_init()};
  Handle<CURLSH, curl_share_cleanup> cookieShare{curl_share_init()};

  CurlHandles() { curl_share_setopt(cookieShare.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE); }
};

// One request, from its start in the constructor to its end in the destructor. libcurl keeps
// pointers to this object and its error buffer, so it must not move in memory; that is why the map
// holds it by unique_ptr.
struct Http::Transfer {
  HttpId id;
  HttpRequest request;
  AliveCheck owner;
  Done done;
  CURLM* multiHandle;
  // Limits the whole request, however steadily data arrives. The initializer reads 'request',
  // which must therefore be declared before it.
  const double deadline = steadySeconds() + request.timeout;
  double lastByteAt = steadySeconds();
  curl_off_t transferredBytes = 0;  // of bodies, in both directions

  std::array<char, CURL_ERROR_SIZE> errorDetails{};  // more exact than curl_easy_strerror()
  Handle<CURL, curl_easy_cleanup> easyHandle{curl_easy_init()};
  Handle<curl_mime, curl_mime_free> formParts;
  // libcurl doesn't copy this list, so it is kept here for the duration of the transfer.
  HeaderLines requestHeaders;

  HttpReply reply;
  int64_t receivedBytes = 0, reportedBytes = 0;
  std::string targetPath, partialPath;  // the file for the body, and its name until it is complete
  std::ofstream file;

  Transfer(HttpId id, HttpRequest request, const Object* owner, Done done,
           CurlHandles& curlHandles);
  ~Transfer();

  template <class T>
  void setOption(CURLoption option, T value) {
    curl_easy_setopt(easyHandle.get(), option, value);
  }
  void setBody();

  bool savesBody() const { return !request.savePath.empty() && reply.status / 100 == 2; }
  // The server has sent an error page instead of the file. It isn't read: it may be long or
  // incomplete.
  bool isErrorPage() const { return !request.savePath.empty() && reply.status >= 300; }
  bool isBodyTooLong() const { return size_t(receivedBytes) > request.maxBodyBytes; }
  void handleHeader(std::string_view line);
  bool handleBody(std::string_view bytes);
  bool appendToFile(std::string_view bytes);
  bool finishFile();
  void fillReply(int errorCode);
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
                         CurlHandles& curlHandles)
    : id(id),
      request(std::move(newRequest)),
      owner(owner),
      done(std::move(done)),
      multiHandle(curlHandles.multiHandle.get()) {
  // URLs may contain spaces from names of devices and players.
  setOption(CURLOPT_URL, replaceAll(request.url, " ", "%20").c_str());
  // Other schemes, such as file, are refused. Redirects aren't followed, since libcurl does this
  // only on demand, so a 3xx status reaches the caller.
  setOption(CURLOPT_PROTOCOLS_STR, "http,https");
  setOption(CURLOPT_QUICK_EXIT, 1L);  // deleting a request never waits for DNS
  // If a host has several addresses, the first one gets only half of this time.
  setOption(CURLOPT_CONNECTTIMEOUT_MS, long(std::min(request.idleTimeout, 15.) * 1000));
  setOption(CURLOPT_PRIVATE, this);
  setOption(CURLOPT_ERRORBUFFER, errorDetails.data());
  setOption(CURLOPT_SHARE, curlHandles.cookieShare.get());
  setOption(CURLOPT_COOKIEFILE, "");
  setOption(CURLOPT_HEADERFUNCTION, onHeader);
  setOption(CURLOPT_HEADERDATA, this);
  setOption(CURLOPT_WRITEFUNCTION, onBody);
  setOption(CURLOPT_WRITEDATA, this);

  requestHeaders = headerLines(request.headers);
  setOption(CURLOPT_HTTPHEADER, requestHeaders.get());
  if (!request.cookies.empty())
    setOption(CURLOPT_COOKIE, joinEncodedFields(request.cookies, "; ").c_str());
  if (!request.proxy.empty()) setOption(CURLOPT_PROXY, request.proxy.c_str());
  setOption(CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
  if (request.method == HttpMethod::Post) setBody();
  if (!request.savePath.empty()) targetPath = files().writableFullPath(request.savePath);
  // Comes last, when the options are complete. Nothing is sent before the next poll().
  curl_multi_add_handle(multiHandle, easyHandle.get());
}

// The handle must leave the multi handle before it is freed. A partial path that is still set
// means that finishFile() didn't succeed, so the file is deleted.
Http::Transfer::~Transfer() {
  curl_multi_remove_handle(multiHandle, easyHandle.get());
  if (partialPath.empty()) return;
  file.close();
  std::remove(partialPath.c_str());
}

void Http::Transfer::setBody() {
  // If a reused connection breaks, libcurl would send the request again.
  setOption(CURLOPT_FRESH_CONNECT, 1L);
  // With an upload, the form fields and the file become the parts of one multipart body, and
  // request.body isn't used.
  if (!request.uploadFieldName.empty()) {
    formParts.reset(curl_mime_init(easyHandle.get()));
    for (const auto& field : request.form.fields()) {
      auto* part = curl_mime_addpart(formParts.get());
      const auto text = field.value.toText();
      curl_mime_name(part, std::string(field.name).c_str());
      curl_mime_data(part, text.data(), text.size());
    }
    auto* part = curl_mime_addpart(formParts.get());
    curl_mime_name(part, request.uploadFieldName.c_str());
    curl_mime_filedata(part, request.uploadPath.c_str());
    return setOption(CURLOPT_MIMEPOST, formParts.get());
  }
  if (!request.form.empty()) request.body = joinEncodedFields(request.form, "&");
  // With the explicit size, a body that contains zero bytes is sent as a whole.
  setOption(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
  // libcurl copies the strings of the other options, but not this one. So a joined form is stored
  // in request.body, which lives as long as the transfer.
  setOption(CURLOPT_POSTFIELDS, request.body.c_str());
}

void Http::Transfer::handleHeader(std::string_view line) {
  if (line.starts_with("HTTP/")) {  // an interim response may have been received before
    // Only the headers of the last response count: those of a 100 are dropped when the 200 begins.
    reply.headers.clear();
    long status = 0;
    curl_easy_getinfo(easyHandle.get(), CURLINFO_RESPONSE_CODE, &status);
    reply.status = int(status);
  } else if (auto colon = line.find(':'); colon != line.npos) {
    // Names are stored in lower case, so that lookups needn't care how the server writes them.
    // Only the first colon separates; the value may contain more. If a name is repeated, the last
    // value stays.
    reply.headers[lower(line.substr(0, colon))] = trim(line.substr(colon + 1));
  }
}

// Returning false makes libcurl end the transfer with a write error. fillReply() then finds out
// which of the reasons it was.
bool Http::Transfer::handleBody(std::string_view bytes) {
  if (isErrorPage()) return false;
  receivedBytes += int64_t(bytes.size());
  // Checked before the bytes are stored, for files as well. With a limit of 1000, 1000 bytes pass
  // and 1001 don't.
  if (isBodyTooLong()) return false;
  if (savesBody()) return appendToFile(bytes);
  reply.body += bytes;
  return true;
}

bool Http::Transfer::appendToFile(std::string_view bytes) {
  if (targetPath.empty()) return false;  // the path isn't below the writable folder
  if (partialPath.empty()) {
    const auto folder = targetPath.substr(0, targetPath.rfind('/') + 1);
    files().makeFolder(folder);
    deleteOldDownloads(folder);
    // The id keeps two downloads of the same file apart: data.bin.7.part and data.bin.8.part.
    partialPath = targetPath + "." + std::to_string(id) + ".part";
    file.open(partialPath, std::ios::binary);
  }
  return bool(file.write(bytes.data(), std::streamsize(bytes.size())));
}

// The file gets its real name only when it is complete, so a broken download never replaces an
// existing file. Closing writes the buffered rest and can fail too, so the stream is checked
// afterwards. If something fails, partialPath stays set and the destructor cleans up.
bool Http::Transfer::finishFile() {
  appendToFile({});  // an empty body is a file too
  file.close();
  if (!file || std::rename(partialPath.c_str(), targetPath.c_str()) != 0) return false;
  partialPath.clear();
  return true;
}

void Http::Transfer::fillReply(int errorCode) {
  static_assert(HttpReply::kNotSavedError == CURLE_WRITE_ERROR);
  // handleBody() has broken off the error page itself, which libcurl reports as a write error. For
  // the caller the status is the result, so the error is dropped.
  if (isErrorPage()) errorCode = 0;
  if (errorCode == 0 && savesBody() && !finishFile()) errorCode = HttpReply::kNotSavedError;
  reply.errorCode = errorCode;
  long sentBytes = 0;
  curl_easy_getinfo(easyHandle.get(), CURLINFO_REQUEST_SIZE, &sentBytes);
  // If nothing was sent, the server can't have acted on the request, so repeating it has no double
  // effect.
  reply.requestMayHaveArrived = sentBytes > 0;
  if (errorCode == HttpReply::kNotSavedError)
    reply.errorText =
        isBodyTooLong() ? "the response is too long" : "cannot save " + request.savePath;
  else if (errorCode != 0)
    reply.errorText =
        errorDetails[0] ? errorDetails.data() : curl_easy_strerror(CURLcode(errorCode));
}

void Http::Transfer::reportProgress() {
  if (receivedBytes == reportedBytes) return;
  reportedBytes = receivedBytes;
  curl_off_t totalBytes = 0;
  curl_easy_getinfo(easyHandle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &totalBytes);
  const auto onProgress = request.onProgress;  // a copy, since it may cancel this request
  // The callback may cancel this request and so destroy this object. Nothing here may use a member
  // after the call. An unknown total size, which libcurl gives as -1, is reported as 0.
  if (onProgress && owner.isAlive())
    runAndReportErrors([&] { onProgress(reportedBytes, std::max<int64_t>(totalBytes, 0)); });
}

bool Http::Transfer::hasTimedOut() {
  curl_off_t uploadedBytes = 0, downloadedBytes = 0;
  curl_easy_getinfo(easyHandle.get(), CURLINFO_SIZE_UPLOAD_T, &uploadedBytes);
  curl_easy_getinfo(easyHandle.get(), CURLINFO_SIZE_DOWNLOAD_T, &downloadedBytes);
  const double now = steadySeconds();
  // Any change of the sum, up or down the line, restarts the idle time. With an idle timeout of 10
  // s and the last change seen at second 5, the request ends at second 15, even if its deadline is
  // later.
  if (uploadedBytes + downloadedBytes !=
      std::exchange(transferredBytes, uploadedBytes + downloadedBytes))
    lastByteAt = now;
  return now >= deadline || now - lastByteAt >= request.idleTimeout;
}

std::string HttpReply::failureReason() const {
  return errorText.empty() ? "HTTP status " + std::to_string(status) : errorText;
}

Http::Http() : curlHandles_(std::make_unique<CurlHandles>()) {}
Http::~Http() = default;

// Done is called from poll(), also for a request that fails at once, so the caller has the id
// before that.
HttpId Http::send(HttpRequest request, const Object* owner, Done done) {
  const auto id = ++lastId_;
  transfers_[id] =
      std::make_unique<Transfer>(id, std::move(request), owner, std::move(done), *curlHandles_);
  return id;
}

// Destroys the transfer without calling Done. An id that has already finished is ignored.
void Http::cancel(HttpId id) { transfers_.erase(id); }

void Http::poll() {
  // Without its owner a request is dropped silently, since its callbacks might use the owner.
  std::erase_if(transfers_, [](auto& entry) { return !entry.second->owner.isAlive(); });
  if (transfers_.empty()) return;

  int unusedCount = 0;
  curl_multi_perform(curlHandles_->multiHandle.get(), &unusedCount);
  while (auto* message = curl_multi_info_read(curlHandles_->multiHandle.get(), &unusedCount)) {
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    // finish() destroys the easy handle, which makes the message invalid. So the id and the result
    // are passed by value, and the message isn't used again.
    finish(transfer->id, message->data.result);
  }
  // The progress callback may send and cancel requests. So the next one is searched by its id.
  for (auto next = transfers_.begin(); next != transfers_.end();) {
    const auto id = next->first;
    if (next->second->hasTimedOut())
      finish(id, CURLE_OPERATION_TIMEDOUT);
    else
      next->second->reportProgress();
    // Finds the next request even if this one is gone. If the callback of 3 cancels 5, the loop
    // goes on with 8.
    next = transfers_.upper_bound(id);
  }
}

void Http::finish(HttpId id, int errorCode) {
  transfers_.at(id)->reportProgress();
  // The progress callback may have cancelled the request, in which case the entry is empty.
  // Otherwise it now belongs to this function, so Done can call cancel() with the same id or send
  // new requests while the reply stays valid.
  auto entry = transfers_.extract(id);
  if (!entry || !entry.mapped()->owner.isAlive()) return;
  auto& transfer = *entry.mapped();
  transfer.fillReply(errorCode);
  if (transfer.done) runAndReportErrors([&] { transfer.done(transfer.reply); });
}
