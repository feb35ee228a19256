// A picture to draw: a whole file, or a frame of a sprite sheet. Nodes can share it.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/ArtManifest.h"
#include "engine/draw/Texture.h"

class Picture : public Object {
 public:
  Ref<Texture> texture;
  Rect region;                 // of the texture, in pixels, y down
  Size size;                   // in design points, including trimmed edges
  Vec2 offset;                 // of the region within the size, from the lower left
  std::string name;            // as it was requested
  bool isPlaceholder = false;  // generated because the file is missing
};

// Returns a part of a picture, in points from its upper left. Used for files that contain several
// frames side by side. The picture must not have trimmed edges.
Ref<Picture> cutOut(const Picture& picture, Rect region);

// Loads pictures by name. First searches the frames of the loaded sheets, then files in the search
// paths; if x.png is missing, x.svg is used. If nothing is found, generates a placeholder with the
// short name. Its size comes from the caller or from the art manifest.
class Pictures {
 public:
  Ref<Picture> get(std::string_view name, Size placeholderSize = {});
  bool has(std::string_view name) const;  // false if get() would generate a placeholder

  // x.plist means the file x.sheet, with one frame per line. If it is missing, its frames are
  // searched as files. Unloading keeps the frames that are in use.
  void loadSheet(std::string_view name);
  void unloadSheet(std::string_view name);
  void dropUnused();

  Ref<Picture> fromPixels(const void* rgba, int width, int height);

  ArtManifest manifest;  // sizes and durations for placeholders

 private:
  using PictureMap = std::map<std::string, Ref<Picture>, std::less<>>;

  Ref<Picture> fromFile(std::string_view name);
  Ref<Picture> makePlaceholder(std::string_view name, Size size);

  PictureMap framesByName_, filePictures_;
  std::map<std::string, Weak<Picture>, std::less<>> placeholders_;  // deleted when unused
  std::map<std::string, std::vector<Ref<Picture>>, std::less<>> sheets_;
};

Pictures& pictures();
