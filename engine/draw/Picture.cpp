#include "engine/draw/Picture.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <filesystem>
#include <sstream>

#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Placeholder.h"
#include "engine/draw/Svg.h"
#include "engine/file/Files.h"
#include "engine/file/Xml.h"

namespace {

// Scaling mixes neighbouring pixels. Transparent pixels are often black in files, which would cause
// dark edges. So each transparent pixel gets the colour of a visible neighbour.
void spreadColours(SDL_Surface& pixels) {
  auto* all = static_cast<uint32_t*>(pixels.pixels);
  for (int y = 0; y < pixels.h; ++y)
    for (int x = 0; x < pixels.w; ++x) {
      auto& pixel = all[y * pixels.w + x];
      if (pixel >> 24) continue;
      for (auto [dx, dy] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
        if (x + dx < 0 || x + dx >= pixels.w || y + dy < 0 || y + dy >= pixels.h) continue;
        uint32_t beside = (&pixel)[dy * pixels.w + dx];
        if (beside >> 24) pixel = beside & 0xffffff;
      }
    }
}

constexpr float kLargest = 4096;  // pixels per side; a small file may need a lot of memory

bool isShowable(Size size) {
  return !size.empty() && size.width <= kLargest && size.height <= kLargest;
}

// Reads the size from the header of a PNG or JPG file. Empty for other files.
Size statedSize(SDL_RWops* file) {
  if (IMG_isPNG(file)) {
    SDL_RWseek(file, 16, RW_SEEK_SET);
    const auto width = float(SDL_ReadBE32(file));
    return {width, float(SDL_ReadBE32(file))};
  }
  if (!IMG_isJPG(file)) return {};
  SDL_RWseek(file, 2, RW_SEEK_SET);
  for (;;) {  // skips segments until the one that contains the size
    int mark = SDL_ReadU8(file);
    if (mark != 0xff) return {};
    while (mark == 0xff) mark = SDL_ReadU8(file);  // any number of them is allowed
    const int length = SDL_ReadBE16(file);
    if (mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc) {
      SDL_ReadU8(file);
      const auto height = float(SDL_ReadBE16(file));
      return {float(SDL_ReadBE16(file)), height};
    }
    SDL_RWseek(file, length - 2, RW_SEEK_CUR);
  }
}

Pixels decode(const std::string& path) {
  const Handle<SDL_RWops, SDL_RWclose> file(SDL_RWFromFile(path.c_str(), "rb"));
  if (!isShowable(statedSize(file.get()))) {
    logError("%s isn't a PNG or JPG file of at most %g pixels per side", path.c_str(), kLargest);
    return nullptr;
  }
  SDL_RWseek(file.get(), 0, RW_SEEK_SET);
  Pixels decoded(IMG_Load_RW(file.get(), false), SDL_FreeSurface);
  if (decoded)
    decoded = {SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_ARGB8888, 0),
               SDL_FreeSurface};
  if (!decoded) {
    logError("%s is damaged: %s", path.c_str(), SDL_GetError());
    return nullptr;
  }
  spreadColours(*decoded);
  return decoded;
}

// A malicious SVG text could crash or block the SVG library. So only files in the search paths are
// accepted: others, such as downloads, may come from anybody.
bool isOurs(const std::string& path) {
  const std::string full = std::filesystem::path(path).lexically_normal();
  return std::ranges::any_of(files().searchPaths(),
                             [&](const std::string& folder) { return full.starts_with(folder); });
}

// Returns null and logs an error if the file is damaged or not allowed.
Ref<Texture> readTexture(const std::string& path) {
  if (!path.ends_with(".svg")) {
    const auto pixels = decode(path);
    if (!pixels) return nullptr;
    return make<Texture>(pixels, [path, w = pixels->w, h = pixels->h] {
      const auto again = decode(path);  // the file may have been deleted or replaced
      return again && again->w == w && again->h == h ? again : makePixels(w, h);
    });
  }
  if (!isOurs(path)) {
    logError("%s: SVG files are only loaded from the search paths", path.c_str());
    return nullptr;
  }
  // A vector image states its size. It is rasterized when it is first displayed.
  auto svg = readableSvg(files().read(path).value_or(""));
  const auto drawing = xmlAttributes(svg);
  const Size size{float(toNumber(drawing["width"].toText())),
                  float(toNumber(drawing["height"].toText()))};
  if (isShowable(size)) return make<Texture>(std::move(svg), size);
  logError("%s needs a width and a height of at most %g", path.c_str(), kLargest);
  return nullptr;
}

Ref<Picture> whole(Ref<Texture> texture, std::string_view name) {
  auto picture = make<Picture>();
  picture->size = texture->size();
  picture->region = {0, 0, picture->size.width, picture->size.height};
  picture->texture = std::move(texture);
  picture->name = name;
  return picture;
}

}  // namespace

Ref<Picture> cutOut(const Picture& picture, Rect part) {
  auto cut = whole(picture.texture, picture.name);
  cut->region = {picture.region.x + part.x, picture.region.y + part.y, part.width, part.height};
  cut->size = part.size();
  cut->isPlaceholder = picture.isPlaceholder;
  return cut;
}

Ref<Picture> Pictures::get(std::string_view name, Size wanted) {
  if (auto found = frames_.find(name); found != frames_.end()) return found->second;
  if (auto found = files_.find(name); found != files_.end()) return found->second;
  if (auto picture = fromFile(name)) return files_[picture->name] = picture;
  return makePlaceholder(name, wanted);
}

bool Pictures::has(std::string_view name) const {
  return frames_.contains(name) || files().exists(name) ||
         files().exists(replaceExtension(name, ".svg"));
}

Ref<Picture> Pictures::fromFile(std::string_view name) {
  auto path = files().find(name);
  if (path.empty()) path = files().find(replaceExtension(name, ".svg"));
  const auto texture = path.empty() ? nullptr : readTexture(path);
  return texture ? whole(texture, name) : nullptr;
}

Ref<Picture> Pictures::makePlaceholder(std::string_view name, Size wanted) {
  if (wanted.empty()) wanted = manifest.size(name);
  if (wanted.empty()) wanted = placeholderSize(name);
  auto& known = placeholders_[textf("%.*s %.0fx%.0f", int(name.size()), name.data(), wanted.width,
                                    wanted.height)];
  if (known) return Ref<Picture>(known.get());
  auto made = whole(make<Texture>(placeholderSvg(name, wanted), wanted), name);
  made->isPlaceholder = true;
  known = made;
  return made;
}

// The first line is the file name of the sheet's picture, in the same folder. Each other line is a
// frame: "name x y width height", in pixels from the upper left. If its edges are trimmed, "left
// top fullWidth fullHeight" follows.
void Pictures::loadSheet(std::string_view name) {
  if (sheets_.contains(name)) return;
  auto path = files().find(replaceExtension(name, ".sheet"));
  if (path.empty()) return;
  auto& frames = sheets_[std::string(name)];
  Ref<Texture> texture;
  int number = 0;
  for (auto& line : split(files().read(path).value_or(""), "\n")) {
    ++number;
    std::istringstream words(line);
    std::string first;
    if (!(words >> first)) continue;
    if (!texture) {
      texture = readTexture(path.substr(0, path.rfind('/') + 1) + first);
      if (!texture) return;
      continue;
    }
    auto frame = make<Picture>();
    auto& box = frame->region;
    if (!(words >> box.x >> box.y >> box.width >> box.height) || box.empty() ||
        box.intersected({0, 0, texture->size().width, texture->size().height}) != box) {
      logError("%s:%d: expected NAME X Y WIDTH HEIGHT, inside the picture", path.c_str(), number);
      continue;
    }
    frame->texture = texture;
    frame->name = first;
    frame->size = box.size();
    float left, top, width, height;
    if (words >> left >> top >> width >> height) {
      frame->size = {width, height};
      frame->offset = {left, height - top - box.height};
    }
    frames.push_back(frame);
    frames_[first] = frame;
  }
}

void Pictures::unloadSheet(std::string_view name) {
  auto sheet = sheets_.find(name);
  if (sheet == sheets_.end()) return;
  for (auto& frame : sheet->second)
    if (auto known = frames_.find(frame->name); known != frames_.end() && known->second == frame)
      frames_.erase(known);
  sheets_.erase(sheet);
}

void Pictures::dropUnused() {
  std::erase_if(placeholders_, [](auto& entry) { return !entry.second; });
  for (auto& [name, picture] : files_) {
    Weak<Picture> others(picture);
    picture = nullptr;
    if (others) picture = Ref<Picture>(others.get());
  }
  std::erase_if(files_, [](auto& entry) { return !entry.second; });
}

Ref<Picture> Pictures::fromPixels(const void* rgba, int width, int height) {
  auto pixels = makePixels(width, height);
  SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, rgba, width * 4,
                    SDL_PIXELFORMAT_ARGB8888, pixels->pixels, pixels->pitch);
  return whole(make<Texture>(pixels), {});
}
