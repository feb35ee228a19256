/*
 * Draws batches to an SDL window or to the topmost of a stack of offscreen layers. begin() starts
 * a frame on the window, draw() calls fill the current target, and present() shows the result.
 * Here layers_ is the stack itself: a push creates a texture and a pop destroys it, and aim() then
 * directs SDL to the new top.
 */
#include <SDL2/SDL.h>

#include <stdexcept>

#include "engine/draw/Screen.h"

namespace {

class WindowScreen : public Screen {
 public:
  explicit WindowScreen(SDL_Window* window) {
    auto* made = SDL_CreateRenderer(
        window, -1,
        SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE);
    if (!made) made = SDL_CreateRenderer(window, -1, 0);
    if (!made) throw std::runtime_error(std::string("nothing to draw with: ") + SDL_GetError());
    renderer_ = {made, SDL_DestroyRenderer};
  }

  PixelBox area() const override {
    PixelBox all;
    SDL_GetRendererOutputSize(renderer_.get(), &all.width, &all.height);
    return all;
  }

  void begin(Color background) override {
    // Drops layers that were not popped in the last frame, so that aim() selects the window.
    layers_.clear();
    aim();
    clear(background);
  }

  void draw(const Batch& batch) override {
    const auto mode = batch.blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    const SDL_Rect clip = rect(batch.clip);
    SDL_Texture* texture = nullptr;
    if (batch.texture) {
      texture = batch.texture->look(batch.sharpness, batch.grey).on(renderer_);
      SDL_SetTextureBlendMode(texture, mode);
    }
    SDL_RenderSetClipRect(renderer_.get(), &clip);
    // Applies to batches without a texture; for the others, SDL uses the mode of the texture.
    SDL_SetRenderDrawBlendMode(renderer_.get(), mode);
    // The batch must not be empty. The strides let SDL pick each field out of the Vertex array
    // without a copy.
    auto& first = batch.vertices.front();
    SDL_RenderGeometryRaw(renderer_.get(), texture, &first.point.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex),
                          &first.uv.x, sizeof(Vertex), int(batch.vertices.size()),
                          batch.indices.data(), int(batch.indices.size()), sizeof(int));
  }

  void present() override { SDL_RenderPresent(renderer_.get()); }

  void pushLayer() override {
    const auto all = area();
    layers_.emplace_back(SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_ARGB8888,
                                           SDL_TEXTUREACCESS_TARGET, all.width, all.height),
                         SDL_DestroyTexture);
    aim();
    clear({0, 0, 0, 0});
  }

  // The content of the layer is lost, so it has to be fetched with read() before.
  void popLayer() override {
    layers_.pop_back();
    aim();
  }

  // Reads from the current target, so from the top layer if there is one.
  Pixels read(PixelBox box) override {
    auto pixels = makePixels(box.width, box.height);
    const SDL_Rect from = rect(box);
    SDL_RenderReadPixels(renderer_.get(), &from, SDL_PIXELFORMAT_ARGB8888, pixels->pixels,
                         pixels->pitch);
    return pixels;
  }

  void write(PixelBox box, const Pixels& pixels) override {
    Texture texture(pixels);
    auto* copy = texture.on(renderer_);
    const SDL_Rect to = rect(box);
    // Without blending, transparent pixels also replace what was there.
    SDL_SetTextureBlendMode(copy, SDL_BLENDMODE_NONE);
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_RenderCopy(renderer_.get(), copy, nullptr, &to);
  }

 private:
  static SDL_Rect rect(const PixelBox& box) { return {box.x, box.y, box.width, box.height}; }

  void aim() {
    SDL_SetRenderTarget(renderer_.get(), layers_.empty() ? nullptr : layers_.back().get());
  }

  void clear(Color color) {
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_SetRenderDrawColor(renderer_.get(), color.r, color.g, color.b, color.a);
    SDL_RenderClear(renderer_.get());
  }

  // Must stay before layers_: members are destroyed in reverse order, and the textures have to go
  // before their renderer.
  std::shared_ptr<SDL_Renderer> renderer_;
  std::vector<std::shared_ptr<SDL_Texture>> layers_;
};

}  // namespace

std::unique_ptr<Screen> Screen::ofWindow(SDL_Window* window) {
  return std::make_unique<WindowScreen>(window);
}
