/*
 * Measures characters, rasterizes them into the texture atlas or writes them as SVG paths, and
 * finds the font files for this. Fonts keeps a Font for each requested name and falls back to a
 * default, while a Font keeps its FreeType face together with a cache of widths and one of
 * rasterized glyphs. Measuring, rasterizing and path writing load characters into the same slot of
 * the face, so each has to be done with a character before another is loaded.
 */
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
struct FontFile {
  const char* file;
  int faceIndex;
};
constexpr FontFile kSystemFonts[] = {
    {"NotoSansCJK-Bold.ttc", 2}, {"NotoSansCJK-Regular.ttc", 2},   {"wqy-microhei.ttc", 0},
    {"wqy-zenhei.ttc", 0},       {"DroidSansFallbackFull.ttf", 0},
};

FT_Library library() {
  // Created at the first call and kept, because faces and strokers belong to the library they were
  // made with.
  static FT_Library sharedLibrary = [] {
    FT_Library newLibrary = nullptr;
    FT_Init_FreeType(&newLibrary);
    return newLibrary;
  }();
  return sharedLibrary;
}

std::shared_ptr<Font> systemFont() {
  std::map<std::string, std::string> fontPaths;
  std::error_code error;
  constexpr auto kSkipUnreadable = std::filesystem::directory_options::skip_permission_denied;
  // With an error code instead of exceptions, a missing folder gives the end iterator at once. The
  // map then stays empty and the search ends in the throw below.
  std::filesystem::recursive_directory_iterator entry("/usr/share/fonts", kSkipUnreadable, error),
      end;
  // If two folders hold the same file name, emplace keeps the path found first.
  for (; entry != end; entry.increment(error))
    fontPaths.emplace(entry->path().filename(), entry->path());
  for (const auto& [file, faceIndex] : kSystemFonts)
    if (fontPaths.contains(file)) return std::make_shared<Font>(fontPaths[file], faceIndex);
  throw std::runtime_error("No font with Chinese characters is installed, such as Noto Sans CJK");
}

}  // namespace

struct Font::Face {
  FT_Face ftFace = nullptr;
  FT_Stroker stroker = nullptr;
  std::unordered_map<char32_t, float> relativeWidths;
  std::unordered_map<uint64_t, Glyph> glyphs;

  // Both pointers are still null when the file couldn't be opened.
  ~Face() {
    if (stroker) FT_Stroker_Done(stroker);
    if (ftFace) FT_Done_Face(ftFace);
  }

  Glyph rasterize(char32_t character, int fontPixels, int outlineQuarterPixels) {
    FT_Set_Pixel_Sizes(ftFace, 0, FT_UInt(fontPixels));
    FT_Glyph shape = nullptr;
    // The stroker needs an outline, so ready-made bitmaps in the font are ignored. FT_Get_Glyph
    // copies the outline out of the face's slot, and this method has to free the copy.
    if (FT_Load_Char(ftFace, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(ftFace->glyph, &shape))
      return {};
    if (outlineQuarterPixels > 0) {  // in quarters of a pixel; FreeType's unit is 1/64
      // The radius is 16/64 of a pixel for each quarter: 8 quarters give 128, which is 2 pixels.
      FT_Stroker_Set(stroker, outlineQuarterPixels * 16, FT_STROKER_LINECAP_ROUND,
                     FT_STROKER_LINEJOIN_ROUND, 0);
      // Takes the outer border, so the result is the filled shape made larger. The last argument
      // frees the shape it replaces.
      FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    }
    // On success the bitmap replaces the outline, which is freed. On failure 'shape' is still the
    // outline.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
      FT_Done_Glyph(shape);
      return {};
    }
    auto* bitmapGlyph = reinterpret_cast<FT_BitmapGlyph>(shape);
    auto& bitmap = bitmapGlyph->bitmap;
    int width = int(bitmap.width), height = int(bitmap.rows);
    Glyph glyph;
    // A space has an empty bitmap, and a shape too large for a page can't be stored. Both leave
    // the glyph empty.
    if (width > 0 && height > 0 && width < TextureAtlas::kPageWidth - 2 &&
        height < TextureAtlas::kPageHeight - 2) {
      // With a border of transparent white pixels, which keeps the edges bright. The displayed
      // region ends in the middle of the border, so that neighbours on the page never become
      // visible.
      const auto pixels = makePixels(width + 2, height + 2);
      SDL_FillRect(pixels.get(), nullptr, 0xffffff);
      for (int row = 0; row < height; ++row) {
        auto* pixelRow = static_cast<uint32_t*>(pixels->pixels) + (1 + row) * pixels->w + 1;
        // FreeType's coverage becomes the alpha of a white pixel: 128 gives 0x80ffffff.
        for (int column = 0; column < width; ++column)
          pixelRow[column] = 0xffffff | uint32_t(bitmap.buffer[row * bitmap.pitch + column]) << 24;
      }
      const auto [page, x, y] = textureAtlas().reserveSpace(pixels->w, pixels->h);
      page->write(pixels, x, y);
      // A bitmap 10 pixels wide has a surface of 12 and a region of 11. The offset moves outwards
      // by the same half pixel as the region, so the shape itself stays in place.
      glyph = {page,
               {float(x) + 0.5f, float(y) + 0.5f, float(width) + 1, float(height) + 1},
               {float(bitmapGlyph->left) - 0.5f, float(bitmapGlyph->top) + 0.5f}};
    }
    FT_Done_Glyph(shape);
    return glyph;
  }
};

Font::Font(const std::string& file, int faceIndex) : face_(std::make_unique<Face>()) {
  // A failure leaves an invalid Font that can still be used: its characters are 0.5 wide, its
  // glyphs and paths empty.
  if (FT_New_Face(library(), file.c_str(), faceIndex, &face_->ftFace)) {
    logError("%s isn't a valid font", file.c_str());
    return;
  }
  FT_Stroker_New(library(), &face_->stroker);
}

// Defined here because unique_ptr needs the complete Face to delete it.
Font::~Font() = default;

bool Font::isValid() const { return face_->ftFace; }

float Font::relativeWidth(char32_t character) const {
  if (!isValid()) return 0.5f;
  // A new entry starts at 0, so a character that fails to load keeps that width and isn't tried
  // again. Unscaled advances are in font units: 500 with 1000 units per em gives 0.5.
  auto [found, isNew] = face_->relativeWidths.try_emplace(character);
  if (isNew && !FT_Load_Char(face_->ftFace, character, FT_LOAD_NO_SCALE))
    found->second = float(face_->ftFace->glyph->advance.x) / face_->ftFace->units_per_EM;
  return found->second;
}

const Glyph& Font::glyph(char32_t character, int fontPixels, int outlineQuarterPixels) {
  static const Glyph emptyGlyph;
  if (!isValid()) return emptyGlyph;
  // Size and outline have 16 bits each, so both must be from 0 to 65535 or keys would collide.
  uint64_t key =
      uint64_t(character) << 32 | uint64_t(fontPixels) << 16 | uint64_t(outlineQuarterPixels);
  // The page is held weakly. A null page with a region means that the page is gone, whereas an
  // empty glyph never had either.
  const auto hasLostPage = [](const Glyph& glyph) {
    return !glyph.atlasPage && !glyph.region.empty();
  };
  if (auto found = face_->glyphs.find(key); found != face_->glyphs.end()) {
    if (!hasLostPage(found->second)) return found->second;
    std::erase_if(face_->glyphs, [&](const auto& entry) { return hasLostPage(entry.second); });
  }
  auto newGlyph = face_->rasterize(character, fontPixels, outlineQuarterPixels);
  return face_->glyphs.emplace(key, std::move(newGlyph)).first->second;
}

std::string Font::svgPathData(std::u32string_view text, Vec2 baselineStart, float fontSize) const {
  if (!isValid()) return {};
  struct PathWriter {
    std::string path;
    Vec2 pen;
    float pointsPerFontUnit;
    // Font units have y up, hence the minus. With 1000 units per em and font size 20, a point at
    // 700 lies 14 above the baseline.
    void add(char command, std::initializer_list<const FT_Vector*> points) {
      path += command;
      for (auto* point : points)
        path += textf("%.2f %.2f ", pen.x + point->x * pointsPerFontUnit,
                      pen.y - point->y * pointsPerFontUnit);
    }
  } writer{{}, baselineStart, fontSize / face_->ftFace->units_per_EM};
  FT_Outline_Funcs callbacks{};
  callbacks.move_to = [](const FT_Vector* to, void* data) {
    auto& pathWriter = *static_cast<PathWriter*>(data);
    // Each new contour closes the one before it, also across characters. Returning 0 tells
    // FreeType to go on.
    if (!pathWriter.path.empty()) pathWriter.path += 'Z';
    return pathWriter.add('M', {to}), 0;
  };
  callbacks.line_to = [](const FT_Vector* to, void* data) {
    return static_cast<PathWriter*>(data)->add('L', {to}), 0;
  };
  callbacks.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* data) {
    return static_cast<PathWriter*>(data)->add('Q', {control, to}), 0;
  };
  callbacks.cubic_to = [](const FT_Vector* control1, const FT_Vector* control2, const FT_Vector* to,
                          void* data) {
    return static_cast<PathWriter*>(data)->add('C', {control1, control2, to}), 0;
  };
  for (char32_t character : text) {
    if (FT_Load_Char(face_->ftFace, character, FT_LOAD_NO_SCALE)) continue;
    // Has to come before relativeWidth(), which may load into the slot that holds this outline.
    FT_Outline_Decompose(&face_->ftFace->glyph->outline, &callbacks, &writer);
    writer.pen.x += relativeWidth(character) * fontSize;
  }
  return writer.path;
}

Font& Fonts::get(std::string_view file) {
  if (auto found = fonts_.find(file); found != fonts_.end()) return *found->second;
  std::shared_ptr<Font> font;
  if (auto path = files().find(file.empty() ? "main.ttf" : file); !path.empty())
    font = std::make_shared<Font>(path);
  if (!font || !font->isValid()) {
    // The default font falls back to the system's, so the nested get() below can't recurse
    // further.
    if (file.empty()) {
      font = systemFont();
    } else {
      get();  // loads the default font
      font = fonts_.at("");
    }
  }
  // A fallback is stored under the requested name too, so a missing file is searched for only
  // once.
  return *fonts_.emplace(file, font).first->second;
}

std::shared_ptr<const BitmapFont> Fonts::bitmapFont(std::string_view fntFile) {
  auto found = bitmapFonts_.find(fntFile);
  if (found == bitmapFonts_.end())
    found = bitmapFonts_.emplace(fntFile, BitmapFont::load(fntFile)).first;
  return found->second;
}
