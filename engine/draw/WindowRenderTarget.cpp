/*
 * Draws batches to an SDL window, or to offscreen layers stacked above it. A frame runs from
 * beginFrame() through the draw() calls to present(), and pushLayer() and popLayer() switch the
 * target in between. mergeLayers() uses up the top two layers, a mask with the content above it,
 * and puts the masked content on the target below. Popped textures stay in layers_ for reuse, so
 * usedLayerCount_ and not the size of layers_ tells which target is current; selectTarget() has to
 * follow each change of it.
 */
#include <SDL2/SDL.h>

#include <stdexcept>

#include "engine/draw/RenderTarget.h"

namespace {

// For layers: their colours have already been multiplied by the opacity.
const SDL_BlendMode kLayerBlendMode = SDL_ComposeCustomBlendMode(
    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
// Erases the target where the source is opaque.
const SDL_BlendMode kEraseBlendMode = SDL_ComposeCustomBlendMode(
    SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
    SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
// Reduces the opacity of the target.
const SDL_BlendMode kReduceOpacityBlendMode = SDL_ComposeCustomBlendMode(
    SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_REV_SUBTRACT, SDL_BLENDFACTOR_ONE,
    SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_REV_SUBTRACT);

class WindowRenderTarget : public RenderTarget {
 public:
  explicit WindowRenderTarget(SDL_Window* window) {
    auto* renderer = SDL_CreateRenderer(
        window, -1,
        SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE);
    // Without flags, SDL may choose a renderer that doesn't wait for the screen in present().
    if (!renderer) renderer = SDL_CreateRenderer(window, -1, 0);
    if (!renderer)
      throw std::runtime_error(std::string("can't create a renderer: ") + SDL_GetError());
    renderer_ = {renderer, SDL_DestroyRenderer};
  }

  PixelBox area() const override {
    PixelBox box;
    SDL_GetRendererOutputSize(renderer_.get(), &box.width, &box.height);
    return box;
  }

  void beginFrame(Color background) override {
    // Creating a layer is slow. So the next frame reuses them, and they are deleted after a frame
    // without layers.
    if (!std::exchange(wereLayersUsed_, false) || layerArea_ != area()) layers_.clear();
    // The layers are as large as the output, so this remembers for which size they were made.
    layerArea_ = area();
    usedLayerCount_ = 0;
    selectTarget();
    clear(background);
  }

  void draw(const Batch& batch) override {
    const auto blendMode = batch.blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    const SDL_Rect clip = toSdlRect(batch.clip);
    SDL_Texture* texture = nullptr;
    if (batch.texture) {
      texture = batch.texture->selfOrGreyCopy(batch.isGrey).rendererCopy(renderer_);
      SDL_SetTextureBlendMode(texture, blendMode);
    }
    SDL_RenderSetClipRect(renderer_.get(), &clip);
    // SDL takes the blend mode from the texture if there is one, and otherwise from the renderer.
    // So both are set.
    SDL_SetRenderDrawBlendMode(renderer_.get(), blendMode);
    // Needs at least one vertex. SDL reads the fields directly from the Vertex array in steps of
    // sizeof(Vertex), so the colour must keep the byte layout of SDL_Color.
    auto& firstVertex = batch.vertices.front();
    SDL_RenderGeometryRaw(renderer_.get(), texture, &firstVertex.position.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&firstVertex.color), sizeof(Vertex),
                          &firstVertex.uv.x, sizeof(Vertex), int(batch.vertices.size()),
                          batch.indices.data(), int(batch.indices.size()), sizeof(int));
  }

  void present() override { SDL_RenderPresent(renderer_.get()); }

  // Makes a texture only if the stack grows beyond those already there: push, pop and push again
  // use one texture. A reused one still has its old content, so it is cleared. Blending onto
  // transparent black leaves colours multiplied by their opacity: white at opacity 128 is stored
  // as 128, 128, 128, 128.
  void pushLayer() override {
    if (usedLayerCount_ == layers_.size()) {
      const auto size = area();
      layers_.emplace_back(SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_ARGB8888,
                                             SDL_TEXTUREACCESS_TARGET, size.width, size.height),
                           SDL_DestroyTexture);
    }
    ++usedLayerCount_;
    wereLayersUsed_ = true;
    selectTarget();
    clear({0, 0, 0, 0});
  }

  // Only changes the target; the layer isn't drawn anywhere. Its texture keeps its content until a
  // later pushLayer() clears it. Each call needs an earlier pushLayer().
  void popLayer() override {
    --usedLayerCount_;
    selectTarget();
  }

  // Reading pixels back from a graphics card is slow. So the content is erased on its layer where
  // the mask excludes it.
  void mergeLayers(PixelBox box, float alphaThreshold, bool isInverted) override {
    // The mask must have been pushed before the content. These pointers stay valid when
    // pushLayer() below enlarges layers_, because the textures themselves don't move.
    auto* content = layers_[usedLayerCount_ - 1].get();
    auto* mask = layers_[usedLayerCount_ - 2].get();
    // Some renderers don't support custom blend modes; then the base class does the work. The two
    // calls also set the modes that the copies below rely on.
    if (box.empty() || SDL_SetTextureBlendMode(mask, kEraseBlendMode) != 0 ||
        SDL_SetTextureBlendMode(content, kLayerBlendMode) != 0)
      return RenderTarget::mergeLayers(box, alphaThreshold, isInverted);

    const SDL_Rect region = toSdlRect(box);
    SDL_SetRenderTarget(renderer_.get(), mask);
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_SetRenderDrawBlendMode(renderer_.get(), kReduceOpacityBlendMode);
    // Subtracts the threshold from the mask's opacity, stopping at 0. With a threshold of 0.5, 127
    // is subtracted: 100 becomes 0, and 200 becomes 73.
    SDL_SetRenderDrawColor(renderer_.get(), 0, 0, 0, uint8_t(alphaThreshold * 255));
    SDL_RenderFillRect(renderer_.get(), &region);
    // Repeated, so that an opacity slightly above the threshold has the full effect, and edges stay
    // smooth.
    const auto eraseMaskFrom = [&](SDL_Texture* target) {
      SDL_SetRenderTarget(renderer_.get(), target);
      SDL_RenderSetClipRect(renderer_.get(), nullptr);
      // Each copy multiplies the target by 1 - opacity. For the 73 above, that is 0.71 each time,
      // so about 3% is left after ten copies. Where the mask is 0, nothing changes.
      for (int i = 0; i < 10; ++i) SDL_RenderCopy(renderer_.get(), mask, &region, &region);
    };
    if (isInverted) {
      eraseMaskFrom(content);
    } else {  // erases the mask from a full layer, and the result from the content
      pushLayer();
      clear({});
      auto* outsideLayer = layers_[usedLayerCount_ - 1].get();
      eraseMaskFrom(outsideLayer);
      // The texture can still be used after this, as nothing is pushed before it is copied.
      popLayer();
      SDL_SetTextureBlendMode(outsideLayer, kEraseBlendMode);
      SDL_SetRenderTarget(renderer_.get(), content);
      SDL_RenderCopy(renderer_.get(), outsideLayer, &region, &region);
    }
    // Takes off the content and the mask, which also makes the target below them current again for
    // the final copy.
    popLayer();
    popLayer();
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_RenderCopy(renderer_.get(), content, &region, &region);
  }

  Pixels read(PixelBox box) override {
    auto pixels = makePixels(box.width, box.height);
    const SDL_Rect from = toSdlRect(box);
    SDL_RenderReadPixels(renderer_.get(), &from, SDL_PIXELFORMAT_ARGB8888, pixels->pixels,
                         pixels->pitch);
    return pixels;
  }

  // Replaces the pixels of the box, including their opacity, instead of blending. The picture is
  // stretched if its size differs from the box.
  void write(PixelBox box, const Pixels& pixels) override {
    Texture texture(pixels);
    auto* copy = texture.rendererCopy(renderer_);
    const SDL_Rect to = toSdlRect(box);
    SDL_SetTextureBlendMode(copy, SDL_BLENDMODE_NONE);
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_RenderCopy(renderer_.get(), copy, nullptr, &to);
  }

 private:
  static SDL_Rect toSdlRect(const PixelBox& box) { return {box.x, box.y, box.width, box.height}; }

  void selectTarget() {
    SDL_SetRenderTarget(renderer_.get(),
                        usedLayerCount_ == 0 ? nullptr : layers_[usedLayerCount_ - 1].get());
  }

  void clear(Color color) {
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_SetRenderDrawColor(renderer_.get(), color.r, color.g, color.b, color.a);
    SDL_RenderClear(renderer_.get());
  }

  // Declared before layers_, so the layers are destroyed first. SDL_DestroyRenderer() also frees
  // the renderer's textures, and they must not be destroyed again afterwards.
  std::shared_ptr<SDL_Renderer> renderer_;
  std::vector<std::shared_ptr<SDL_Texture>> layers_;  // the first usedLayerCount_ ones are in use
  size_t usedLayerCount_ = 0;
  bool wereLayersUsed_ = false;  // in this frame
  PixelBox layerArea_;
};

}  // namespace

// The target doesn't own the window, which has to outlive it. Throws if SDL can't create any
// renderer.
std::unique_ptr<RenderTarget> RenderTarget::ofWindow(SDL_Window* window) {
  return std::make_unique<WindowRenderTarget>(window);
}
