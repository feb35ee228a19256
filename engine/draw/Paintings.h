// Vector art that is to be painted. Threads get what is to be read for it and give pixels; the
// textures themselves stay with the frames.
#pragma once

#include <stop_token>
#include <string>
#include <vector>

#include "engine/draw/Texture.h"

class Paintings {
 public:
  // As fine as it has to be to look sharp; false when what there is will do.
  bool addFor(const Ref<Texture>& texture, float sharpness);
  bool empty() const { return all_.empty(); }
  size_t count() const { return all_.size(); }
  bool has(const Texture& texture) const;

  void paint(const std::stop_token& stop);
  void hand();         // to the textures
  void paintAtOnce();  // and hands them: on all cores, while the frame waits

 private:
  struct Painting {
    Ref<Texture> texture;
    std::string svg;
    Size size;
    float fineness;
    Pixels pixels;
  };
  std::vector<Painting> all_;
};
