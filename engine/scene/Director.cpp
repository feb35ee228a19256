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

constexpr float kPreviewScale = 1 / 32.f;  // of the frame's size

// Collects the text fields that a touch could reach, in the order of the tree.
void listFields(Node& root, Node& node, std::vector<Node*>& fields) {
  const auto [width, height] = node.getContentSize();
  if (dynamic_cast<Focusable*>(&node) &&
      TouchDispatcher::front(root, node.convertToWorldSpace({width / 2, height / 2})) == &node)
    fields.push_back(&node);
  for (const auto& child : node.getChildren()) listFields(root, *child, fields);
}

// Moves the focus to the next or previous text field, and from the last to the first. If no field
// has the focus, it starts at the first or the last one.
void moveFocus(Node& root, const Node* focusedField, bool isForward) {
  std::vector<Node*> fields;
  listFields(root, root, fields);
  if (fields.empty()) return;
  const size_t count = fields.size(),
               current = std::ranges::find(fields, focusedField) - fields.begin(),
               next = current + 1 < count ? current + 1 : 0,
               previous = (current ? current : count) - 1;
  dynamic_cast<Focusable&>(*fields[isForward ? next : previous]).focus();
}

}  // namespace

struct Director::State {
  struct Capture {
    std::string path;
    std::function<void(bool)> done;
  };

  const bool offScreen;
  uint64_t frameCount = 0;
  SceneManager scenes;
  TouchDispatcher touches;
  Keys keys;
  Weak<Node> focusedField;
  TextInput textInput;
  std::vector<Capture> captures;
  std::unique_ptr<Canvas> previewCanvas;  // small, for all frames; only set by drawAll()

  // Null during a transition: touches and keys are then ignored.
  Node* inputRoot() const { return scenes.isInTransition() ? nullptr : scenes.current(); }
};

Director::Director(Size frameSize, bool offScreen)
    : state_(std::make_unique<State>(offScreen)), frameSize_(frameSize) {
  if (offScreen) stopClocks(wallMillis());
  setDesignResolution(designSize_, FitPolicy::FixedWidth);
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
  if (isInBackground_) return http().poll();  // downloads go on
  Node::frame = ++state_->frameCount;
  auto& scenes = state_->scenes;
  scenes.moveTransition(seconds);
  if (scenes.changeScene()) cancelTouches();
  scheduler().tick(seconds);
  http().poll();
  scenes.update(seconds);
  userDefault().flush();
  if (!state_->offScreen || !state_->captures.empty())
    draw(*Engine::current().canvas, 1);
  else if (state_->previewCanvas)
    draw(*state_->previewCanvas, kPreviewScale);
  Node::frame = 0;
}

void Director::draw(Canvas& canvas, float scale) {
  canvas.drawFrame(Affine{scale, 0, 0, scale} * designToFrame(), {0, 0, 0}, [&] {
    canvas.pushClip({0, 0, designSize_.width, designSize_.height});
    guarded([&] { state_->scenes.draw(canvas); });
    canvas.popClip();
  });
  for (auto& capture : std::exchange(state_->captures, {})) {
    const auto file = std::filesystem::path(files().writablePath()) / capture.path;
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    const bool isSaved = canvas.savePng(file.c_str());
    if (capture.done) guarded([&] { capture.done(isSaved); });
  }
  canvas.showFrame();
}

void Director::capture(std::string path, std::function<void(bool)> done) {
  state_->captures.push_back({std::move(path), std::move(done)});
}

void Director::drawAll(bool isOn) {
  state_->previewCanvas =
      isOn ? std::make_unique<Canvas>(nullptr, frameSize_ * kPreviewScale) : nullptr;
}

// --- The screen ---

void Director::setDesignResolution(Size designSize, FitPolicy policy) {
  designSize_ = designSize;
  if (policy == FitPolicy::FixedWidth)
    designSize_.height = frameSize_.height * designSize.width / frameSize_.width;
  state_->scenes.resize(designSize_);
}

void Director::setFrameSize(Size frameSize) {
  if (frameSize.empty()) return;
  frameSize_ = frameSize;
  Engine::current().canvas->resize(frameSize);
  if (state_->previewCanvas) drawAll(true);
}

Affine Director::designToFrame() const {
  const float scale =
      std::min(frameSize_.width / designSize_.width, frameSize_.height / designSize_.height);
  const Size bands{frameSize_.width - designSize_.width * scale,
                   frameSize_.height - designSize_.height * scale};
  return {scale, 0, 0, -scale, bands.width / 2, frameSize_.height - bands.height / 2};
}

// --- Scenes ---

Scene* Director::getRunningScene() const { return state_->scenes.current(); }
Scene* Director::getComingScene() const { return state_->scenes.next(); }
void Director::replaceScene(Ref<Scene> scene, Transition transition) {
  state_->scenes.replace(std::move(scene), transition);
}
void Director::pushScene(Ref<Scene> scene) { state_->scenes.push(std::move(scene)); }
void Director::popScene() { state_->scenes.pop(); }
void Director::endScenes() { state_->scenes.clear(); }
bool Director::isInTransition() const { return state_->scenes.isInTransition(); }

// --- Fingers and keys ---

void Director::touchDown(int finger, Vec2 pixel) {
  if (!isInBackground_) onInput();
  auto* root = state_->inputRoot();
  if (!root || isInBackground_) return;
  Weak<Node> field = state_->focusedField;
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
  auto* root = state_->inputRoot();
  if (!root || isInBackground_) return;
  onInput();
  Node* node = TouchDispatcher::front(*root, designToFrame().inverted().apply(pixel));
  if (auto* view = dynamic_cast<Scrollable*>(node)) guarded([&] { view->scroll(notches); });
}

void Director::addKeyListener(Node& owner, std::function<void(Key)> listener) {
  state_->keys.listen(owner, std::move(listener));
}

void Director::keyReleased(Key key) {
  if (!isInBackground_) onInput();
  auto* root = state_->inputRoot();
  if (!root || isInBackground_) return;
  if (key != Key::Enter || !textFocus()) return state_->keys.release(*root, key);
  if (auto returned = state_->textInput.returned) guarded(returned);
}

void Director::takeTextFocus(Node& field, TextInput input) {
  if (auto* previousField = state_->focusedField.get(); previousField && previousField != &field)
    dropTextFocus(*previousField);
  state_->focusedField = &field;
  state_->textInput = std::move(input);
}

void Director::dropTextFocus(const Node& field) {
  if (state_->focusedField.get() != &field) return;
  state_->focusedField = {};
  if (auto lost = std::exchange(state_->textInput, {}).lost) guarded(lost);
}

const Node* Director::textFocus() const {
  auto* field = state_->focusedField.get();
  return field && field->isRunning() && field->isShown() ? field : nullptr;
}

void Director::textTyped(std::string_view text) {
  if (auto typed = textFocus() ? state_->textInput.typed : nullptr) guarded([&] { typed(text); });
}

void Director::textComposed(std::string_view text) {
  if (auto composed = textFocus() ? state_->textInput.composed : nullptr)
    guarded([&] { composed(text); });
}

void Director::textEdited(TextEdit edit) {
  if (edit == TextEdit::Next || edit == TextEdit::Previous) {
    if (Node* root = state_->inputRoot())
      guarded([&] { moveFocus(*root, textFocus(), edit == TextEdit::Next); });
    return;
  }
  if (auto edited = textFocus() ? state_->textInput.edited : nullptr)
    guarded([&] { edited(edit); });
}

std::string Director::textSelected() const {
  const auto selected = textFocus() ? state_->textInput.selected : nullptr;
  return selected ? selected() : "";
}

Rect Director::suggestionBox() const {
  const auto suggestionBox = textFocus() ? state_->textInput.suggestionBox : nullptr;
  return suggestionBox ? designToFrame().apply(suggestionBox()) : Rect();
}

// --- The app's life ---

void Director::enterBackground() {
  if (std::exchange(isInBackground_, true)) return;
  cancelTouches();
  onBackground();
  userDefault().flush();  // the program may be killed there
}

void Director::enterForeground() {
  if (std::exchange(isInBackground_, false)) onForeground();
}
