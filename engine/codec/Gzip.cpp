#include "engine/codec/Gzip.h"

#include <zlib.h>

namespace {
constexpr int kGzipWindowBits = 15 + 16;  // the largest window, and gzip's header instead of zlib's

// Runs deflate() or inflate() over all bytes. Returns the result, or nothing if the bytes are
// incomplete or invalid.
std::optional<std::string> processBytes(z_stream& stream, int (*deflateOrInflate)(z_stream*, int),
                                        std::string_view bytes) {
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  std::string result;
  int status = Z_OK;
  while (status == Z_OK) {
    char buffer[65536];
    stream.next_out = reinterpret_cast<Bytef*>(buffer);
    stream.avail_out = sizeof buffer;
    status = deflateOrInflate(&stream, Z_FINISH);
    result.append(buffer, sizeof buffer - stream.avail_out);
    if (status == Z_BUF_ERROR && stream.avail_out == 0) status = Z_OK;  // it only needs more space
  }
  if (status != Z_STREAM_END) return {};
  return result;
}
}  // namespace

std::string gzip(std::string_view bytes) {
  z_stream stream{};
  deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindowBits, 8, Z_DEFAULT_STRATEGY);
  const auto result = processBytes(stream, deflate, bytes);
  deflateEnd(&stream);
  return result.value_or("");
}

std::optional<std::string> gunzip(std::string_view bytes) {
  z_stream stream{};
  inflateInit2(&stream, kGzipWindowBits);
  auto result = processBytes(stream, inflate, bytes);
  inflateEnd(&stream);
  return result;
}
