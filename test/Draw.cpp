// Drawing, checked at a few pixels, and where pictures are loaded from.
#include <SDL2/SDL_image.h>

#include "engine/core/Text.h"
#include "engine/draw/Batches.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Placeholder.h"
#include "engine/draw/RasterJobs.h"
#include "engine/draw/Svg.h"
#include "engine/draw/TextureAtlas.h"
#include "engine/file/Files.h"
#include "engine/node/Clip.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "engine/node/Swaying.h"
#include "engine/scene/RasterizeAhead.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Progress.h"
#include "test/EngineFixture.h"

namespace {

// kWhite is a default Color; the comparisons below need that default to be white.
const Color kRed{255, 0, 0}, kBlue{0, 0, 255}, kWhite, kBlack{0, 0, 0};

// Draws a tree of nodes that belongs to no scene and reads single pixels back. A test adds nodes
// to root, calls draw(), which fills shot, and then asks at() for colours. Calling at() before the
// first draw() would read from an empty shot.
class Draw : public EngineFixture {
 protected:
  Draw() {
    // Pictures written by a test are found by their bare names through this path.
    files().addSearchPath(files().writableFolder());
    writeStripes("red.png", {kRed});
    writeStripes("white.png", {kWhite});
  }

  Node root;

  // Saves a picture with vertical stripes, each 10 pixels wide and high.
  void writeStripes(std::string_view name, std::initializer_list<Color> colours) {
    const auto picture = makePixels(int(colours.size()) * 10, 10);
    SDL_Rect stripe{0, 0, 10, 10};
    for (auto c : colours) {
      SDL_FillRect(picture.get(), &stripe, SDL_MapRGB(picture->format, c.r, c.g, c.b));
      stripe.x += 10;
    }
    IMG_SavePNG(picture.get(), files().writableFullPath(name).c_str());
  }
  // The box gives the lower left corner and the size, relative to the parent. This needs the
  // anchor at zero, because sprites are otherwise centred on their position, as the stencil's hole
  // below is. The parent owns the sprite, so the reference is valid only until the sprite is
  // removed.
  Sprite& add(std::string_view picture, Rect box, Node* parent = nullptr) {
    auto sprite = make<Sprite>(picture);
    sprite->setAnchorPoint({});
    sprite->setPosition(box.x, box.y);
    sprite->setContentSize(box.size());
    return (parent ? *parent : root).addChild(sprite);
  }
  void draw() {
    engine.canvas->drawFrame(director().designToFrame(), kBlack,
                             [this] { root.visit(*engine.canvas); });
    // The screenshot is taken before showFrame(), since a renderer's back buffer can't be relied
    // on once it has been presented.
    shot = engine.canvas->screenshot();
    engine.canvas->showFrame();
  }
  // y counts upwards as for nodes, while rows in memory count downwards: in a frame 720 pixels
  // high, y = 0 is row 719. The index assumes rows without padding and 32 bits a pixel, with red
  // in bits 16 to 23. Alpha is ignored, and coordinates aren't checked.
  Color at(int x, int y) {
    auto pixel = static_cast<uint32_t*>(shot->pixels)[(719 - y) * shot->w + x];
    return {uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
  }

  Pixels shot;
};

TEST_F(Draw, ColourEffectsApplyToChildren) {
  auto& plain = add("red.png", {0, 0, 10, 10});
  auto& grey = add("red.png", {20, 0, 10, 10});
  auto& glowing = add("red.png", {40, 0, 10, 10});
  auto& tinted = add("white.png", {60, 0, 10, 10});
  add("red.png", {0, 20, 10, 10}, &grey);
  add("white.png", {0, 20, 10, 10}, &tinted);
  add("white.png", {80, 0, 10, 10}).setCascadeOpacity(false);
  // Lies below the glowing sprite although it's added later. Red added to white stays white,
  // whereas normal blending would show red there.
  add("white.png", {40, 0, 10, 10}).setLocalZOrder(-1);
  plain.setOpacity(128);
  grey.setGrey(true);
  glowing.setBlend(Blend::Add);
  tinted.setColor(kBlue);
  draw();
  EXPECT_NEAR(at(5, 5).r, 128, 1);
  EXPECT_EQ(at(25, 5).r, at(25, 5).b);
  EXPECT_EQ(at(25, 25), at(25, 5));
  EXPECT_EQ(at(45, 5), kWhite);
  EXPECT_EQ(at(65, 5), kBlue);
  EXPECT_EQ(at(65, 25), kBlue);
}

TEST_F(Draw, NestedClipsIntersect) {
  auto& outer = root.addChild(make<ClipNode>(Size{100, 100}));
  auto& inner = outer.addChild(make<ClipNode>(Size{100, 100}));
  inner.setPosition(50, 50);
  // The outer clip covers 0 to 100 and the inner one 50 to 150, so only 50 to 100 may be seen. The
  // red sprite covers 0 to 250 and more in both directions, so just the clips can limit it.
  add("red.png", {-50, -50, 300, 300}, &inner);
  add("white.png", {200, 200, 10, 10});
  draw();
  EXPECT_EQ(at(75, 75), kRed);
  EXPECT_EQ(at(25, 25), kBlack);    // outside the inner one
  EXPECT_EQ(at(125, 125), kBlack);  // outside the outer one
  EXPECT_EQ(at(205, 205), kWhite);  // not clipped
}

TEST_F(Draw, StencilsCutHoles) {
  for (bool inverted : {false, true}) {
    root.removeAllChildren();
    add("white.png", {0, 0, 200, 200});
    auto hole = make<Sprite>("white.png");
    hole->setPosition(100, 100);
    hole->setContentSize({100, 100});
    auto& dark = root.addChild(make<StencilNode>(hole));
    dark.setInverted(inverted);
    dark.setAlphaThreshold(0.5f);
    // Red at half opacity over white leaves a green of 255 - 128 = 127, and where it is cut away,
    // green stays 255. The hole covers 50 to 150, so (100, 100) is inside and (20, 20) outside.
    add("red.png", {0, 0, 200, 200}, &dark).setOpacity(128);
    draw();
    EXPECT_NEAR(at(100, 100).g, inverted ? 255 : 127, 1);
    EXPECT_NEAR(at(20, 20).g, inverted ? 127 : 255, 1);

    hole->setOpacity(100);  // too transparent for the stencil
    draw();
    // 100 / 255 is about 0.39, below the threshold of 0.5, so the stencil is empty. Red then
    // appears nowhere, or everywhere if inverted.
    EXPECT_NEAR(at(100, 100).g, inverted ? 127 : 255, 1);
  }
}

TEST_F(Draw, FlippingDoesNotAffectChildren) {
  writeStripes("fish.png", {kRed, kBlue});
  auto& fish = add("fish.png", {0, 0, 20, 10});
  add("fish.png", {0, 10, 20, 10}, &fish);
  fish.setFlippedX(true);
  draw();
  // The parent shows its right stripe at the left, while the child above it keeps red there.
  EXPECT_EQ(at(2, 5), kBlue);
  EXPECT_EQ(at(2, 15), kRed);
}

// Small pictures from separate files share a page of the texture atlas. Drawing one in grey doesn't
// change the others.
TEST_F(Draw, SmallPicturesShareAtlasPage) {
  add("red.png", {0, 0, 10, 10});
  add("white.png", {10, 0, 10, 10});
  add("red.png", {20, 0, 10, 10}).setGrey(true);
  const Ref<Texture> red = pictures().get("red.png")->texture;
  draw();
  // Corners are checked because neighbours on the shared page would bleed in at the edges first.
  EXPECT_EQ(at(0, 0), kRed);
  EXPECT_EQ(at(9, 9), kRed);
  EXPECT_EQ(at(10, 5), kWhite);
  EXPECT_EQ(at(25, 5).r, at(25, 5).b);
  // Red is drawn both plain and grey and has two regions. Both lie on the page that also holds
  // white.
  ASSERT_EQ(red->atlasRegions.size(), 2u);
  EXPECT_EQ(red->atlasRegions[0].page.get(), red->atlasRegions[1].page.get());
  const auto& white = *pictures().get("white.png")->texture;
  EXPECT_EQ(red->atlasRegions[0].page.get(), white.atlasRegions.at(0).page.get());
}

TEST(Batches, KeepDrawingOrder) {
  const RenderState plain, glowing{.blend = Blend::Add};
  Batches batches;
  batches.beginFrame({0, 0, 640, 640});
  const auto add = [&](const RenderState& look, float x) {  // returns the size of its batch
    Batch& batch = batches.findOrAdd(look, {x, 100, 50, 50});
    batch.indices.push_back(0);
    return batch.indices.size();
  };
  EXPECT_EQ(add(plain, 0), 1);
  EXPECT_EQ(add(glowing, 40), 1);
  // The glowing box covers x from 40 to 90 and this one 200 to 250. They don't overlap, so this
  // one may be drawn earlier, with the first batch.
  EXPECT_EQ(add(plain, 200), 2) << "It must join the first: nothing is between them.";
  // 80 to 130 overlaps 40 to 90, so joining the first batch would put it under the glowing box. It
  // starts a third batch.
  EXPECT_EQ(add(plain, 80), 1) << "It must be drawn over the glowing one.";
  EXPECT_EQ(add(glowing, 400), 2);
  // The third batch is plain and comes after the glowing one, so joining it keeps the order
  // without a fourth.
  EXPECT_EQ(add(plain, 400), 2) << "It must be drawn over the second glowing one, too.";
}

TEST_F(Draw, CapsAreNotStretched) {
  writeStripes("frame.png", {kRed, kWhite, kBlue});
  // Only the middle stripe stretches, so the caps stay 10 pixels wide and x = 15 is white.
  // Stretched evenly, each stripe would be 30 wide and x = 15 red.
  add("frame.png", {0, 0, 90, 90}).setStretchedArea({10, 0, 10, 10});
  auto& bar = root.addChild(make<LoadingBar>("frame.png"));
  bar.setPosition(145, 45);
  bar.setContentSize({90, 90});
  // The bar is centred on 145 and covers 100 to 190. Half of it ends at 145, so 150 shows the
  // background.
  bar.setPercent(50);
  add("frame.png", {200, 0, 90, 90}).setFlippedX(true);
  root.addChild(make<Sprite>(cutOut(*pictures().get("frame.png"), {20, 0, 10, 10})))
      .setPosition(405, 5);
  // The 30 pixel picture repeats, so 335 is in the red stripe of the second copy. Stretched, it
  // would be white there.
  add("frame.png", {300, 0, 90, 90}).setTiled(true);
  draw();
  EXPECT_EQ(at(5, 45), kRed);
  EXPECT_EQ(at(15, 45), kWhite);
  EXPECT_EQ(at(85, 45), kBlue);
  EXPECT_EQ(at(115, 45), kRed);
  EXPECT_EQ(at(150, 45), kBlack);
  EXPECT_EQ(at(205, 45), kBlue);
  EXPECT_EQ(at(335, 5), kRed);
  EXPECT_EQ(at(402, 5), kBlue);
}

TEST_F(Draw, PicturesComeFromSheetThenFileThenPlaceholder) {
  writeStripes("stripes.png", {kBlue, kWhite});
  // The first line names the picture to cut, and each other line a frame with its x, y, width and
  // height from the top left. The last four numbers of a trimmed frame are its offset in the
  // untrimmed picture and that picture's size. This red.png is cut from the blue stripe, which
  // tells it from the file of the same name.
  files().write("pack.sheet", "stripes.png\nred.png 0 0 10 10\ntrimmed.png 10 0 8 8 2 3 10 20\n");
  files().write("art.manifest", "# sizes\nshop/gold.png 30x40\nspine/boss 2.5\n");
  files().write("drawn.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='30' height='20'/>");
  auto& frames = pictures();

  auto file = frames.get("red.png");
  frames.loadSheet("pack.plist");
  auto frame = frames.get("red.png");
  EXPECT_NE(frame, file);
  EXPECT_EQ(frames.get("trimmed.png")->size, Size(10, 20));
  // The offset counts from the bottom here: 20 - 3 - 8 = 9.
  EXPECT_EQ(frames.get("trimmed.png")->offset, Vec2(2, 9));
  frames.unloadSheet("pack.plist");
  EXPECT_EQ(frames.get("red.png"), file);
  root.addChild(make<Sprite>(frame)).setPosition(5, 5);
  draw();
  EXPECT_EQ(at(5, 5), kBlue);  // the sprite keeps its picture

  EXPECT_EQ(frames.get("drawn.png")->size, Size(30, 20));
  EXPECT_FALSE(frames.get("drawn.png")->isPlaceholder);
  // The manifest lists only shop/gold.png, which also serves the longer path. A size given by the
  // caller takes precedence over it.
  EXPECT_EQ(frames.get("hall/shop/gold.png")->size, Size(30, 40));
  EXPECT_EQ(frames.get("hall/shop/gold.png", {50, 60})->size, Size(50, 60));
  EXPECT_TRUE(frames.get("hall/shop/gold.png")->isPlaceholder);
  EXPECT_FALSE(frames.has("hall/shop/gold.png"));
  EXPECT_EQ(artManifest().animationSeconds("spine/boss", 1), 2.5);
  EXPECT_EQ(artManifest().animationSeconds("spine/other", 1), 1);

  // A placeholder is created in the size in which it is shown.
  auto& sprite = add("gold.png", {0, 0, 300, 100});
  EXPECT_EQ(sprite.getPicture()->size, Size(300, 100));

  Weak<Picture> unused = file;
  // Releases the test's own reference first; otherwise the picture would still be in use and
  // dropUnused() would have to keep it.
  file = nullptr;
  frames.dropUnused();
  EXPECT_FALSE(unused);
}

TEST_F(Draw, SvgCanHaveGradientAndBeCutBySheet) {
  // Red above, blue below. The gradient is given in fractions, and a sheet cuts the picture.
  files().write("flag.svg", R"(<svg xmlns='http://www.w3.org/2000/svg' width='20' height='40'>
<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0.5" stop-color="#f00"/>
<stop offset="0.5" stop-color="#00f"/></linearGradient>
<rect width='20' height='40' fill='url(#g)'/></svg>)");
  // The sheet counts y from the top, so upper.png takes the rows 0 to 19, just above the change of
  // colour at 0.5 * 40 = 20.
  files().write("flag.sheet", "flag.svg\nupper.png 0 0 20 20\nlower.png 0 20 20 20\n");
  pictures().loadSheet("flag.plist");

  add("upper.png", {0, 0, 20, 20});
  add("lower.png", {40, 0, 20, 20});
  draw();
  EXPECT_EQ(at(10, 10), kRed);
  EXPECT_EQ(at(50, 10), kBlue);
}

TEST_F(Draw, OversizedPicturesAreReplaced) {
  const auto wide = makePixels(5000, 1);
  IMG_SavePNG(wide.get(), (testFolder + "a.png").c_str());
  IMG_SaveJPG(wide.get(), (testFolder + "b.jpg").c_str(), 50);
  files().write("c.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='5000' height='1'/>");
  for (const char* name : {"a.png", "b.jpg", "c.svg"}) {
    EXPECT_TRUE(pictures().get(name)->isPlaceholder) << name;
    // Taking the errors also clears them, so each name must be found in a message of its own.
    EXPECT_NE(takeErrors().find(name), std::string::npos);
  }
  IMG_SaveJPG(makePixels(50, 20).get(), (testFolder + "d.jpg").c_str(), 50);
  EXPECT_EQ(pictures().get("d.jpg")->size, Size(50, 20));

  // The picture is small, but one number has 100,000 digits, far more than a double can represent.
  // That alone must not make it a placeholder.
  files().write("long.svg",
                "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>"
                "<linearGradient x1='" +
                    std::string(100'000, '1') + "'/></svg>");
  EXPECT_FALSE(pictures().get("long.svg")->isPlaceholder);
}

TEST_F(Draw, SvgCanBeRasterizedInAdvance) {
  files().write("square.svg", R"(<svg xmlns='http://www.w3.org/2000/svg' width='20' height='40'>
<rect width='20' height='40' fill='#f00'/></svg>)");
  const auto texture = pictures().get("square.svg")->texture;
  // The scale of the parent counts as well: 20 units shown twice as large need 40 pixels.
  root.setScale(2);
  add("square.svg", {0, 0, 20, 40});
  rasterizeAhead(root);
  // The work may still be going on when rasterizeAhead() returns, so the test waits up to 5
  // seconds.
  EXPECT_TRUE(waitUntil([&] { return texture->isRasterized(); }, 5));
  EXPECT_EQ(texture->sizeInPixels().width, 40);
}

// A large picture is rasterized in parts, one for each core. Nobody may see where they meet.
TEST_F(Draw, PartsOfLargeSvgFitTogether) {
  const std::string svg = R"(<svg xmlns='http://www.w3.org/2000/svg' width='700' height='400'
viewBox='-50,0,350,200'><linearGradient id='g' x1='0%' x2='100%'><stop offset='0' stop-color='#f00'/>
<stop offset='1' stop-color='#00f'/></linearGradient><path d='M-50 0L300 200V0Z' fill='url(#g)'/>
<circle cx='120' cy='90' r='60' fill='#fff'/></svg>)";
  const Size size{700, 400};
  const auto texture = make<Texture>(svg, size);
  RasterJobs paintings;
  paintings.addIfNeeded(texture, 1.3f);
  paintings.rasterizeNow();
  const auto joined = texture->pixels();
  // Takes the scale from the finished width instead of repeating 1.3, so both pictures have the
  // same size even if that width was rounded.
  const auto whole = rasterizeSvg(svg, size, texture->sizeInPixels().width / size.width);
  ASSERT_EQ(joined->w, whole->w);
  const auto *joinedBytes = static_cast<uint8_t*>(joined->pixels),
             *wholeBytes = static_cast<uint8_t*>(whole->pixels);
  int maxDifference = 0;
  for (int i = 0; i < joined->h * joined->pitch; ++i)
    maxDifference = std::max(maxDifference, std::abs(joinedBytes[i] - wholeBytes[i]));
  EXPECT_LT(maxDifference, 32);  // of 255; they differ at the edges
}

TEST_F(Draw, PicturesMoveToNewAtlasPage) {
  add("red.png", {0, 0, 10, 10});
  auto& text = root.addChild(make<Label>("█", 40));
  text.setPosition(100, 100);
  draw();
  ASSERT_EQ(at(100, 100), kWhite);

  // A tiny reservation reveals the page in use. The weak reference doesn't keep that page alive,
  // so it can show below that the page is gone.
  const Weak<Texture> oldest = textureAtlas().reserveSpace(1, 1).page;
  // Makes the page older than the minimum age, so that it may be given up.
  step(1, TextureAtlas::kMinPageSeconds + 1);
  // Each reservation fills a whole page, so kMaxPages of them leave no room for the old one. The
  // next draw() has to put both pictures on a page again.
  for (size_t i = 0; i < TextureAtlas::kMaxPages; ++i)
    textureAtlas().reserveSpace(TextureAtlas::kPageWidth, TextureAtlas::kPageHeight);
  draw();
  EXPECT_FALSE(oldest);
  EXPECT_EQ(at(5, 5), kRed);
  EXPECT_EQ(at(100, 100), kWhite);
}

// The picture of a beam is first drawn rotated and without any width, before it has been
// rasterized.
TEST_F(Draw, InvalidSizeOrPositionDrawsNothing) {
  constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
  files().write("beam.svg", R"(<svg xmlns='http://www.w3.org/2000/svg' width='20' height='20'>
<rect width='20' height='20' fill='#f00'/></svg>)");
  const std::map<std::string, std::function<void(Node&)>> invalidChanges{
      {"flat", [](Node& node) { node.setScaleX(0); }},
      {"without a number as scale", [](Node& node) { node.setScale(kNaN, 1); }},
      {"without a number as position", [](Node& node) { node.setPosition(kNaN, 50); }},
      {"negative size", [](Node& node) { node.setContentSize({-20, 20}); }},
  };
  for (const auto& [description, change] : invalidChanges) {
    root.removeAllChildren();
    auto& clip = root.addChild(make<ClipNode>(Size{200, 200}));
    auto& beam = add("beam.png", {50, 50, 20, 20}, &clip);
    auto& clock = clip.addChild(make<RadialProgress>("beam.png"));
    clock.setPercent(60);
    clip.addChild(make<Swaying>());
    auto& panel = clip.addChild(make<Panel>(Size{20, 20}));
    panel.setFill(kRed, kRed);
    for (Node* node : std::initializer_list<Node*>{&beam, &clock, &panel}) {
      node->setPosition(50, 50);
      node->setRotation(30);
      // Comes after the position has been set, or the invalid position would be overwritten.
      change(*node);
    }
    draw();
    const auto* pixels = static_cast<const uint32_t*>(shot->pixels);
    // The mask leaves out alpha, so only colour counts: the whole frame must be black.
    EXPECT_TRUE(std::all_of(pixels, pixels + shot->w * shot->h, [](uint32_t pixel) {
      return (pixel & 0xffffff) == 0;
    })) << description;
    // Now the clip node itself is invalid. It must hide its content, not stop clipping: (45, 45)
    // would be white in the valid clip of 200 by 200.
    change(clip);
    add("white.png", {0, 0, 200, 200}, &clip);
    draw();
    EXPECT_EQ(at(45, 45), kBlack) << "in a clip node: " << description;
  }
}

TEST_F(Draw, MissingPictureIsLoggedOnceWhenVisible) {
  auto& sprite = add("shop/nowhere.png", {0, 0, 80, 80});
  sprite.setVisible(false);
  director().setDrawsEveryFrame(true);
  auto scene = make<Scene>();
  scene->addChild(make<Sprite>("nobody.png")).setPosition(100, 100);
  // Neither picture may be reported yet: one sprite is invisible, and the other is in a scene that
  // isn't shown.
  draw();
  EXPECT_EQ(takeErrors(), "");
  director().replaceScene(scene);
  step();
  EXPECT_NE(takeErrors().find("nobody.png"), std::string::npos);
  // This frame has to draw the scene again, or the empty log would prove nothing about repeated
  // messages.
  step();
  EXPECT_EQ(takeErrors(), "");
}

TEST_F(Draw, PlaceholdersShowChineseTitles) {
  const auto writing = [](const char* name) {
    // Titles are drawn as outlines, so a path element in the SVG shows that there is one.
    return placeholderSvg(name, {200, 50}).find("<path") != std::string::npos;
  };
  EXPECT_TRUE(writing("title_元气好礼.png"));
  EXPECT_FALSE(writing("title_1.png"));
}

TEST_F(Draw, BrokenFilesAreLoggedAndReplaced) {
  // The signature is that of a PNG file, so the failure comes only when the rest is decoded.
  files().write("torn.png", "\x89PNG\r\n\x1a\n and no more");
  EXPECT_TRUE(pictures().get("torn.png")->isPlaceholder);
  EXPECT_NE(takeErrors().find("torn.png"), std::string::npos);
  // The frame is 11 pixels wide but red.png only 10. The message must name the sheet's own file
  // and line, though it's loaded as torn.plist.
  files().write("torn.sheet", "red.png\nframe.png 0 0 11 9\n");
  pictures().loadSheet("torn.plist");
  EXPECT_NE(takeErrors().find("torn.sheet:2"), std::string::npos);
}

}  // namespace
