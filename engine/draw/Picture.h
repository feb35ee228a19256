// A picture to draw: a whole file, or a frame of a sheet. Shared by all who show it.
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
  Size size;                   // as it is laid out, in design points, trimmed edges included
  Vec2 offset;                 // of the region within the size, from the lower left
  std::string name;            // as it was asked for
  bool isPlaceholder = false;  // drawn here because the file is not there
};

// A part of a picture without trimmed edges, in points from its upper left: frames that a file
// holds side by side.
Ref<Picture> cutOut(const Picture& picture, Rect part);

// All pictures by name. A name is looked up among the loaded sheets' frames first, then as a file
// through the search paths (x.png may also stand there as x.svg). What is not there gives a tidy
// stand-in plate with the short name, of the size that the caller or the manifest gives.
class Pictures {
 public:
  Ref<Picture> get(std::string_view name, Size wanted = {});
  bool has(std::string_view name) const;  // a real one

  // A sheet asked for as x.plist is read from x.sheet, one frame a line. One that is not there
  // leaves its frames to files and stand-ins. Unloading keeps the frames in use.
  void loadSheet(std::string_view name);
  void unloadSheet(std::string_view name);
  void dropUnused();

  Ref<Picture> fromPixels(const void* rgba, int width, int height);

  ArtManifest manifest;  // sizes and lengths of what is not there

 private:
  using ByName = std::map<std::string, Ref<Picture>, std::less<>>;

  Ref<Picture> fromFile(std::string_view name);
  Ref<Picture> makePlaceholder(std::string_view name, Size wanted);

  ByName frames_, files_;
  std::map<std::string, Weak<Picture>, std::less<>> standIns_;  // gone with their last use
  std::map<std::string, std::vector<Ref<Picture>>, std::less<>> sheets_;
};

Pictures& pictures();
