#include "engine/scene/Director.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Work.h"
#include "engine/draw/Canvas.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/net/Http.h"
#include "engine/scene/Focusable.h"
#include "engine/scene/Keys.h"
#include "engine/scene/SceneManager.h"
#include "engine/scene/Scrollable.h"
#include "engine/scene/TouchDispatcher.h"

namespace {

constexpr float kSketch = 1 / 32.f;  // of the frame's size

// Collects the text fields that a touch could reach, in the order of the tree.
void listFields(Node& root, Node& node, std::vector<Node*>& found) {
  const auto [width, height] = node.getContentSize();
  if (dynamic_cast<Focusable*>(&node) &&
      TouchDispatcher::front(root, node.convertToWorldSpace({width / 2, height / 2})) == &node)
    found.push_back(&node);
  for (const auto& child : node.getChildren()) listFields(root, *child, found);
}

// Moves the focus to the next or previous text field, and from the last to the first. If no field
// has the focus, it starts at the first or the last one.
void moveFocus(Node& root, const Node* from, bool forward) {
  std::vector<Node*> fields;
  listFields(root, root, fields);
  if (fields.empty()) return;
  const size_t count = fields.size(), at = std::ranges::find(fields, from) - fields.begin(),
               next = at + 1 < count ? at + 1 : 0, previous = (at ? at : count) - 1;
  dynamic_cast<Focusable&>(*fields[forward ? next : previous]).focus();
}

}  // namespace

struct Director::State {
  struct Capture {
    std::string path;
    std::function<void(bool)> done;
  };

  const bool offScreen;
  uint64_t frames = 0;
  SceneManager stage;
  TouchDispatcher touches;
  Keys keys;
  Weak<Node> field;
  TextInput input;
  std::vector<Capture> captures;
  std::unique_ptr<Canvas> sketch;  // for drawAll(): a small canvas for all frames, otherwise null

  // Null during a transition: touches and keys are then ignored.
  Node* listening() const { return stage.isInTransition() ? nullptr : stage.shown(); }
};

Director::Director(Size frame, bool offScreen)
    : state_(std::make_unique<State>(offScreen)), frame_(frame) {
  if (offScreen) stopClocks(wallMillis());
  setDesignResolution(design_, FitPolicy::FixedWidth);
}

Director::~Director() {
  endScenes();  // while all services still exist
  if (state_->offScreen) resumeClocks();
}

void Director::step(double seconds) {
  if (Node::frame) throw ProgramError("step() was called during a frame");
  if (state_->offScreen) {
    awaitWork();
    advanceClocks(seconds);
  }
  if (background_) return http().poll();  // downloads go on
  Node::frame = ++state_->frames;
  auto& stage = state_->stage;
  stage.moveTransition(seconds);
  if (stage.changeScene()) cancelTouches();
  scheduler().tick(seconds);
  http().poll();
  stage.update(seconds);
  userDefault().flush();
  if (!state_->offScreen || !state_->captures.empty())
    draw(*Engine::current().canvas, 1);
  else if (state_->sketch)
    draw(*state_->sketch, kSketch);
  Node::frame = 0;
}

void Director::draw(Canvas& canvas, float scale) {
  canvas.drawFrame(Affine{scale, 0, 0, scale} * designToFrame(), {0, 0, 0}, [&] {
    canvas.pushClip({0, 0, design_.width, design_.height});
    guarded([&] { state_->stage.draw(canvas); });
    canvas.popClip();
  });
  for (auto& capture : std::exchange(state_->captures, {})) {
    const auto file = std::filesystem::path(files().writablePath()) / capture.path;
    std::error_code exists;
    std::filesystem::create_directories(file.parent_path(), exists);
    const bool saved = canvas.savePng(file.c_str());
    if (capture.done) guarded([&] { capture.done(saved); });
  }
  canvas.showFrame();
}

void Director::capture(std::string path, std::function<void(bool)> done) {
  state_->captures.push_back({std::move(path), std::move(done)});
}

void Director::drawAll(bool all) {
  state_->sketch = all ? std::make_unique<Canvas>(nullptr, frame_ * kSketch) : nullptr;
}

// --- The screen ---

void Director::setDesignResolution(Size design, FitPolicy policy) {
  design_ = design;
  if (policy == FitPolicy::FixedWidth) design_.height = frame_.height * design.width / frame_.width;
  state_->stage.resize(design_);
}

void Director::setFrameSize(Size frame) {
  if (frame.empty()) return;
  frame_ = frame;
  Engine::current().canvas->resize(frame);
  if (state_->sketch) drawAll(true);
}

Affine Director::designToFrame() const {
  const float scale = std::min(frame_.width / design_.width, frame_.height / design_.height);
  const Size bands{frame_.width - design_.width * scale, frame_.height - design_.height * scale};
  return {scale, 0, 0, -scale, bands.width / 2, frame_.height - bands.height / 2};
}

// --- Scenes ---

Scene* Director::getRunningScene() const { return state_->stage.shown(); }
Scene* Director::getComingScene() const { return state_->stage.coming(); }
void Director::replaceScene(Ref<Scene> scene, Transition transition) {
  state_->stage.replace(std::move(scene), transition);
}
void Director::pushScene(Ref<Scene> scene) { state_->stage.push(std::move(scene)); }
void Director::popScene() { state_->stage.pop(); }
void Director::endScenes() { state_->stage.clear(); }
bool Director::isInTransition() const { return state_->stage.isInTransition(); }

// --- Fingers and keys ---

void Director::touchDown(int finger, Vec2 pixel) {
  if (!background_) onInput();
  auto* root = state_->listening();
  if (!root || background_) return;
  Weak<Node> field = state_->field;
  state_->touches.down(*root, finger, designToFrame().inverted().apply(pixel));
  auto holders = touchHolders(finger);
  if (field && std::ranges::find(holders, field.get()) == holders.end())
    dropTextFocus(*field.get());
}

void Director::touchMove(int finger, Vec2 pixel) {
  state_->touches.move(finger, designToFrame().inverted().apply(pixel));
}

void Director::touchUp(int finger, Vec2 pixel) {
  state_->touches.up(finger, designToFrame().inverted().apply(pixel));
}

void Director::cancelTouch(int finger) { state_->touches.cancel(finger); }
void Director::cancelTouches() { state_->touches.cancel(); }

std::vector<Node*> Director::touchHolders(int finger) const {
  return state_->touches.holders(finger);
}

std::optional<Touch> Director::takeTouch(int finger, Node& holder) {
  return state_->touches.take(finger, holder);
}

void Director::wheelTurned(Vec2 pixel, Vec2 notches) {
  auto* root = state_->listening();
  if (!root || background_) return;
  onInput();
  Node* there = TouchDispatcher::front(*root, designToFrame().inverted().apply(pixel));
  if (auto* view = dynamic_cast<Scrollable*>(there)) guarded([&] { view->scroll(notches); });
}

void Director::addKeyListener(Node& owner, std::function<void(Key)> listener) {
  state_->keys.listen(owner, std::move(listener));
}

void Director::keyReleased(Key key) {
  if (!background_) onInput();
  auto* root = state_->listening();
  if (!root || background_) return;
  if (key != Key::Enter || !textFocus()) return state_->keys.release(*root, key);
  if (auto returned = state_->input.returned) guarded(returned);
}

void Director::takeTextFocus(Node& field, TextInput input) {
  if (auto* last = state_->field.get(); last && last != &field) dropTextFocus(*last);
  state_->field = &field;
  state_->input = std::move(input);
}

void Director::dropTextFocus(const Node& field) {
  if (state_->field.get() != &field) return;
  state_->field = {};
  if (auto lost = std::exchange(state_->input, {}).lost) guarded(lost);
}

const Node* Director::textFocus() const {
  auto* field = state_->field.get();
  return field && field->isRunning() && field->isShown() ? field : nullptr;
}

void Director::textTyped(std::string_view text) {
  if (auto typed = textFocus() ? state_->input.typed : nullptr) guarded([&] { typed(text); });
}

void Director::textComposed(std::string_view text) {
  if (auto composed = textFocus() ? state_->input.composed : nullptr)
    guarded([&] { composed(text); });
}

void Director::textEdited(TextEdit edit) {
  if (edit == TextEdit::Next || edit == TextEdit::Previous) {
    if (Node* root = state_->listening())
      guarded([&] { moveFocus(*root, textFocus(), edit == TextEdit::Next); });
    return;
  }
  if (auto edited = textFocus() ? state_->input.edited : nullptr) guarded([&] { edited(edit); });
}

std::string Director::textSelected() const {
  const auto selected = textFocus() ? state_->input.selected : nullptr;
  return selected ? selected() : "";
}

Rect Director::textPlace() const {
  const auto place = textFocus() ? state_->input.place : nullptr;
  return place ? designToFrame().apply(place()) : Rect();
}

// --- The app's life ---

void Director::enterBackground() {
  if (std::exchange(background_, true)) return;
  cancelTouches();
  onBackground();
  userDefault().flush();  // the program may be killed there
}

void Director::enterForeground() {
  if (std::exchange(background_, false)) onForeground();
}
