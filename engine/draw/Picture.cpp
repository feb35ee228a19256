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
  auto* firstPixel = static_cast<uint32_t*>(pixels.pixels);
  for (int y = 0; y < pixels.h; ++y)
    for (int x = 0; x < pixels.w; ++x) {
      auto& pixel = firstPixel[y * pixels.w + x];
      if (pixel >> 24) continue;
      for (auto [dx, dy] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
        if (x + dx < 0 || x + dx >= pixels.w || y + dy < 0 || y + dy >= pixels.h) continue;
        uint32_t neighbour = (&pixel)[dy * pixels.w + dx];
        if (neighbour >> 24) pixel = neighbour & 0xffffff;
      }
    }
}

constexpr float kMaxSidePixels = 4096;  // a small file may need a lot of memory

bool isValidSize(Size size) {
  return !size.empty() && size.width <= kMaxSidePixels && size.height <= kMaxSidePixels;
}

// Reads the size from the header of a PNG or JPG file. Empty for other files.
Size sizeFromHeader(SDL_RWops* file) {
  if (IMG_isPNG(file)) {
    SDL_RWseek(file, 16, RW_SEEK_SET);
    const auto width = float(SDL_ReadBE32(file));
    return {width, float(SDL_ReadBE32(file))};
  }
  if (!IMG_isJPG(file)) return {};
  SDL_RWseek(file, 2, RW_SEEK_SET);
  for (;;) {  // skips segments until the one that contains the size
    int marker = SDL_ReadU8(file);
    if (marker != 0xff) return {};
    while (marker == 0xff) marker = SDL_ReadU8(file);  // any number of them is allowed
    const int length = SDL_ReadBE16(file);
    if (marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc) {
      SDL_ReadU8(file);
      const auto height = float(SDL_ReadBE16(file));
      return {float(SDL_ReadBE16(file)), height};
    }
    SDL_RWseek(file, length - 2, RW_SEEK_CUR);
  }
}

Pixels readPixels(const std::string& path) {
  const Handle<SDL_RWops, SDL_RWclose> file(SDL_RWFromFile(path.c_str(), "rb"));
  if (!isValidSize(sizeFromHeader(file.get()))) {
    logError("%s isn't a PNG or JPG file of at most %g pixels per side", path.c_str(),
             kMaxSidePixels);
    return nullptr;
  }
  SDL_RWseek(file.get(), 0, RW_SEEK_SET);
  Pixels pixels(IMG_Load_RW(file.get(), false), SDL_FreeSurface);
  if (pixels)
    pixels = {SDL_ConvertSurfaceFormat(pixels.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface};
  if (!pixels) {
    logError("%s is damaged: %s", path.c_str(), SDL_GetError());
    return nullptr;
  }
  spreadColours(*pixels);
  return pixels;
}

// A malicious SVG text could crash or block the SVG library. So only files in the search paths are
// accepted: others, such as downloads, may come from anybody.
bool isInSearchPaths(const std::string& path) {
  const std::string normalPath = std::filesystem::path(path).lexically_normal();
  return std::ranges::any_of(files().searchPaths(), [&](const std::string& folder) {
    return normalPath.starts_with(folder);
  });
}

// Returns null and logs an error if the file is damaged or not allowed.
Ref<Texture> readTexture(const std::string& path) {
  if (!path.ends_with(".svg")) {
    const auto pixels = readPixels(path);
    if (!pixels) return nullptr;
    return make<Texture>(pixels, [path, width = pixels->w, height = pixels->h] {
      const auto reloaded = readPixels(path);  // the file may have been deleted or replaced
      return reloaded && reloaded->w == width && reloaded->h == height ? reloaded
                                                                       : makePixels(width, height);
    });
  }
  if (!isInSearchPaths(path)) {
    logError("%s: SVG files are only loaded from the search paths", path.c_str());
    return nullptr;
  }
  // A vector image states its size. It is rasterized when it is first displayed.
  auto svg = svgForRasterizer(files().read(path).value_or(""));
  const auto root = xmlAttributes(svg);
  const Size size{float(toNumber(root["width"].toText())),
                  float(toNumber(root["height"].toText()))};
  if (isValidSize(size)) return make<Texture>(std::move(svg), size);
  logError("%s needs a width and a height of at most %g", path.c_str(), kMaxSidePixels);
  return nullptr;
}

Ref<Picture> wholePicture(Ref<Texture> texture, std::string_view name) {
  auto picture = make<Picture>();
  picture->size = texture->size();
  picture->region = {0, 0, picture->size.width, picture->size.height};
  picture->texture = std::move(texture);
  picture->name = name;
  return picture;
}

}  // namespace

Ref<Picture> cutOut(const Picture& picture, Rect region) {
  auto result = wholePicture(picture.texture, picture.name);
  result->region = {picture.region.x + region.x, picture.region.y + region.y, region.width,
                    region.height};
  result->size = region.size();
  result->isPlaceholder = picture.isPlaceholder;
  return result;
}

Ref<Picture> Pictures::get(std::string_view name, Size placeholderSize) {
  if (auto found = framesByName_.find(name); found != framesByName_.end()) return found->second;
  if (auto found = filePictures_.find(name); found != filePictures_.end()) return found->second;
  if (auto picture = fromFile(name)) return filePictures_[picture->name] = picture;
  return makePlaceholder(name, placeholderSize);
}

bool Pictures::has(std::string_view name) const {
  return framesByName_.contains(name) || files().exists(name) ||
         files().exists(replaceExtension(name, ".svg"));
}

Ref<Picture> Pictures::fromFile(std::string_view name) {
  auto path = files().find(name);
  if (path.empty()) path = files().find(replaceExtension(name, ".svg"));
  const auto texture = path.empty() ? nullptr : readTexture(path);
  return texture ? wholePicture(texture, name) : nullptr;
}

Ref<Picture> Pictures::makePlaceholder(std::string_view name, Size size) {
  if (size.empty()) size = manifest.pictureSize(name);
  if (size.empty()) size = defaultPlaceholderSize(name);
  auto& cachedPicture = placeholders_[textf("%.*s %.0fx%.0f", int(name.size()), name.data(),
                                            size.width, size.height)];
  if (cachedPicture) return Ref<Picture>(cachedPicture.get());
  auto picture = wholePicture(make<Texture>(placeholderSvg(name, size), size), name);
  picture->isPlaceholder = true;
  cachedPicture = picture;
  return picture;
}

// The first line is the file name of the sheet's picture, in the same folder. Each other line is a
// frame: "name x y width height", in pixels from the upper left. If its edges are trimmed, "left
// top fullWidth fullHeight" follows.
void Pictures::loadSheet(std::string_view name) {
  if (sheets_.contains(name)) return;
  auto path = files().find(replaceExtension(name, ".sheet"));
  if (path.empty()) return;
  auto& sheetFrames = sheets_[std::string(name)];
  Ref<Texture> texture;
  int lineNumber = 0;
  for (auto& line : split(files().read(path).value_or(""), "\n")) {
    ++lineNumber;
    std::istringstream words(line);
    std::string firstWord;
    if (!(words >> firstWord)) continue;
    if (!texture) {
      texture = readTexture(path.substr(0, path.rfind('/') + 1) + firstWord);
      if (!texture) return;
      continue;
    }
    auto frame = make<Picture>();
    auto& region = frame->region;
    if (!(words >> region.x >> region.y >> region.width >> region.height) || region.empty() ||
        region.intersected({0, 0, texture->size().width, texture->size().height}) != region) {
      logError("%s:%d: expected NAME X Y WIDTH HEIGHT, inside the picture", path.c_str(),
               lineNumber);
      continue;
    }
    frame->texture = texture;
    frame->name = firstWord;
    frame->size = region.size();
    float left, top, fullWidth, fullHeight;
    if (words >> left >> top >> fullWidth >> fullHeight) {
      frame->size = {fullWidth, fullHeight};
      frame->offset = {left, fullHeight - top - region.height};
    }
    sheetFrames.push_back(frame);
    framesByName_[firstWord] = frame;
  }
}

void Pictures::unloadSheet(std::string_view name) {
  auto sheet = sheets_.find(name);
  if (sheet == sheets_.end()) return;
  for (auto& frame : sheet->second)
    if (auto entry = framesByName_.find(frame->name);
        entry != framesByName_.end() && entry->second == frame)
      framesByName_.erase(entry);
  sheets_.erase(sheet);
}

void Pictures::dropUnused() {
  std::erase_if(placeholders_, [](auto& entry) { return !entry.second; });
  for (auto& [name, picture] : filePictures_) {
    Weak<Picture> weakPicture(picture);
    picture = nullptr;
    if (weakPicture) picture = Ref<Picture>(weakPicture.get());
  }
  std::erase_if(filePictures_, [](auto& entry) { return !entry.second; });
}

Ref<Picture> Pictures::fromPixels(const void* rgba, int width, int height) {
  auto pixels = makePixels(width, height);
  SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, rgba, width * 4,
                    SDL_PIXELFORMAT_ARGB8888, pixels->pixels, pixels->pitch);
  return wholePicture(make<Texture>(pixels), {});
}
