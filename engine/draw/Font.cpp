#include "engine/draw/Font.h"

#include <SDL2/SDL_surface.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <filesystem>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/BitmapFont.h"
#include "engine/draw/TextureAtlas.h"
#include "engine/file/Files.h"

namespace {

// Fonts with Chinese characters, the best first, and the number of the face for simplified Chinese.
// They are searched by file name, because their folders differ between distributions.
struct Known {
  const char* file;
  int face;
};
constexpr Known kSystemFonts[] = {
    {"NotoSansCJK-Bold.ttc", 2}, {"NotoSansCJK-Regular.ttc", 2},   {"wqy-microhei.ttc", 0},
    {"wqy-zenhei.ttc", 0},       {"DroidSansFallbackFull.ttf", 0},
};

FT_Library library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

std::shared_ptr<Font> systemFont() {
  std::map<std::string, std::string> installed;
  std::error_code error;
  std::filesystem::recursive_directory_iterator entry("/usr/share/fonts", error), end;
  for (; entry != end; entry.increment(error))
    installed.emplace(entry->path().filename(), entry->path());
  for (const auto& [file, face] : kSystemFonts)
    if (installed.contains(file)) return std::make_shared<Font>(installed[file], face);
  throw std::runtime_error("No font with Chinese characters is installed, such as Noto Sans CJK");
}

}  // namespace

struct Font::Face {
  FT_Face face = nullptr;
  FT_Stroker stroker = nullptr;
  std::unordered_map<char32_t, float> advances;
  std::unordered_map<uint64_t, Glyph> glyphs;

  ~Face() {
    if (stroker) FT_Stroker_Done(stroker);
    if (face) FT_Done_Face(face);
  }

  Glyph paint(char32_t character, int pixels, int outline) {
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
    FT_Glyph shape = nullptr;
    if (FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &shape))
      return {};
    if (outline > 0) {  // in quarters of a pixel; FreeType's unit is 1/64
      FT_Stroker_Set(stroker, outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
      FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    }
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
      FT_Done_Glyph(shape);
      return {};
    }
    auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(shape);
    auto& bits = bitmap->bitmap;
    int width = int(bits.width), height = int(bits.rows);
    Glyph glyph;
    if (width > 0 && height > 0 && width < TextureAtlas::kWidth - 2 &&
        height < TextureAtlas::kHeight - 2) {
      // With a border of transparent white pixels, which keeps the edges bright. The displayed
      // region ends in the middle of the border, so that neighbours on the page never become
      // visible.
      const auto box = makePixels(width + 2, height + 2);
      SDL_FillRect(box.get(), nullptr, 0xffffff);
      for (int row = 0; row < height; ++row) {
        auto* line = static_cast<uint32_t*>(box->pixels) + (1 + row) * box->w + 1;
        for (int column = 0; column < width; ++column)
          line[column] = 0xffffff | uint32_t(bits.buffer[row * bits.pitch + column]) << 24;
      }
      const auto [page, x, y] = textureAtlas().reserveSpace(box->w, box->h);
      page->put(box, x, y);
      glyph = {page,
               {float(x) + 0.5f, float(y) + 0.5f, float(width) + 1, float(height) + 1},
               {float(bitmap->left) - 0.5f, float(bitmap->top) + 0.5f}};
    }
    FT_Done_Glyph(shape);
    return glyph;
  }
};

Font::Font(const std::string& file, int face) : face_(std::make_unique<Face>()) {
  if (FT_New_Face(library(), file.c_str(), face, &face_->face)) {
    logError("%s isn't a valid font", file.c_str());
    return;
  }
  FT_Stroker_New(library(), &face_->stroker);
}

Font::~Font() = default;

bool Font::valid() const { return face_->face; }

float Font::advance(char32_t character) const {
  if (!valid()) return 0.5f;
  auto [found, fresh] = face_->advances.try_emplace(character);
  if (fresh && !FT_Load_Char(face_->face, character, FT_LOAD_NO_SCALE))
    found->second = float(face_->face->glyph->advance.x) / face_->face->units_per_EM;
  return found->second;
}

const Glyph& Font::glyph(char32_t character, int pixels, int outline) {
  static const Glyph nothing;
  if (!valid()) return nothing;
  uint64_t key = uint64_t(character) << 32 | uint64_t(pixels) << 16 | uint64_t(outline);
  const auto lost = [](const Glyph& glyph) { return !glyph.page && !glyph.region.empty(); };
  if (auto found = face_->glyphs.find(key); found != face_->glyphs.end()) {
    if (!lost(found->second)) return found->second;
    std::erase_if(face_->glyphs, [&](const auto& entry) { return lost(entry.second); });
  }
  auto painted = face_->paint(character, pixels, outline);
  return face_->glyphs.emplace(key, std::move(painted)).first->second;
}

std::string Font::svgPath(std::u32string_view text, Vec2 pen, float size) const {
  if (!valid()) return {};
  struct Writer {
    std::string path;
    Vec2 pen;
    float k;
    void add(char command, std::initializer_list<const FT_Vector*> points) {
      path += command;
      for (auto* point : points)
        path += textf("%.2f %.2f ", pen.x + point->x * k, pen.y - point->y * k);
    }
  } writer{{}, pen, size / face_->face->units_per_EM};
  FT_Outline_Funcs calls{};
  calls.move_to = [](const FT_Vector* to, void* out) {
    auto& writer = *static_cast<Writer*>(out);
    if (!writer.path.empty()) writer.path += 'Z';
    return writer.add('M', {to}), 0;
  };
  calls.line_to = [](const FT_Vector* to, void* out) {
    return static_cast<Writer*>(out)->add('L', {to}), 0;
  };
  calls.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* out) {
    return static_cast<Writer*>(out)->add('Q', {control, to}), 0;
  };
  calls.cubic_to = [](const FT_Vector* one, const FT_Vector* two, const FT_Vector* to, void* out) {
    return static_cast<Writer*>(out)->add('C', {one, two, to}), 0;
  };
  for (char32_t character : text) {
    if (FT_Load_Char(face_->face, character, FT_LOAD_NO_SCALE)) continue;
    FT_Outline_Decompose(&face_->face->glyph->outline, &calls, &writer);
    writer.pen.x += advance(character) * size;
  }
  return writer.path;
}

Font& Fonts::get(std::string_view file) {
  if (auto found = fonts_.find(file); found != fonts_.end()) return *found->second;
  std::shared_ptr<Font> font;
  if (auto path = files().find(file.empty() ? "main.ttf" : file); !path.empty())
    font = std::make_shared<Font>(path);
  if (!font || !font->valid()) {
    if (file.empty()) {
      font = systemFont();
    } else {
      get();
      font = fonts_.at("");
    }
  }
  return *fonts_.emplace(file, font).first->second;
}

std::shared_ptr<const BitmapFont> Fonts::bitmap(std::string_view file) {
  auto found = bitmaps_.find(file);
  if (found == bitmaps_.end()) found = bitmaps_.emplace(file, BitmapFont::load(file)).first;
  return found->second;
}
