/*
 * Runs the frames and connects the window's input with the scenes. step() advances the transition,
 * timers, network and scenes in a fixed order and then draws. Input goes to the running scene,
 * converted from pixels to design points, and is ignored during transitions. The text focus is a
 * weak reference to a field plus its callbacks, and both change together. Callbacks are copied or
 * taken out before they are called, because they may change this state.
 */
#include "engine/scene/Director.h"

#include <filesystem>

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

constexpr float kSmallCanvasScale = 1 / 32.f;  // of the frame's size

// Collects the text fields that a touch could reach, in the order of the tree.
void collectTextFields(Node& root, Node& node, std::vector<Node*>& fields) {
  const auto [width, height] = node.getContentSize();
  // A field counts only if it is the front node at its own centre, so fields covered by a dialog
  // are skipped.
  if (dynamic_cast<Focusable*>(&node) &&
      TouchDispatcher::frontNodeAt(root, node.convertToWorldSpace({width / 2, height / 2})) ==
          &node)
    fields.push_back(&node);
  for (const auto& child : node.getChildren()) collectTextFields(root, *child, fields);
}

// Moves the focus to the next or previous text field, and from the last to the first. If no field
// has the focus, it starts at the first or the last one.
void moveFocus(Node& root, const Node* focusedField, bool isForward) {
  std::vector<Node*> fields;
  collectTextFields(root, root, fields);
  if (fields.empty()) return;
  // If the field isn't found, currentIndex equals count. With 3 fields, that is 3, so the next
  // index is 0 and the previous one 2, the two ends of the list.
  const size_t count = fields.size(),
               currentIndex = std::ranges::find(fields, focusedField) - fields.begin(),
               nextIndex = currentIndex + 1 < count ? currentIndex + 1 : 0,
               previousIndex = (currentIndex ? currentIndex : count) - 1;
  dynamic_cast<Focusable&>(*fields[isForward ? nextIndex : previousIndex]).focus();
}

}  // namespace

struct Director::State {
  struct RequestedScreenshot {
    std::string path;
    std::function<void(bool)> done;
  };

  const bool isOffScreen;
  uint64_t frameCount = 0;
  SceneManager scenes;
  TouchDispatcher touches;
  Keys keys;
  Weak<Node> focusedField;
  // These belong to focusedField. They can outlast it when the node ends, so check focusedField()
  // before using them.
  TextInput fieldCallbacks;
  std::vector<RequestedScreenshot> requestedScreenshots;
  std::unique_ptr<Canvas> smallCanvas;  // for frames that aren't saved; set by setDrawsEveryFrame()

  // Null during a transition: touches and keys are then ignored.
  Node* inputRoot() const { return scenes.isInTransition() ? nullptr : scenes.current(); }
};

Director::Director(Size frameSize, bool isOffScreen)
    : state_(std::make_unique<State>(isOffScreen)), frameSize_(frameSize) {
  // Off screen, the clocks move only by the seconds that step() is given. The destructor lets them
  // run again.
  if (isOffScreen) stopClocks(wallMillis());
  setDesignResolution(designSize_, FitPolicy::FixedWidth);
}

Director::~Director() {
  endScenes();  // while all services still exist
  if (state_->isOffScreen) resumeClocks();
}

bool Director::isOffScreen() const { return state_->isOffScreen; }

void Director::step(double seconds) {
  if (Node::frameNumber) throw ProgramError("step() was called during a frame");
  if (state_->isOffScreen) {
    awaitWork();
    advanceClocks(seconds);
  }
  // Returns before the frame number is set, so frames in the background aren't counted.
  if (isInBackground_) return http().poll();  // downloads go on
  // Not 0 while a frame runs, which is how the check above notices a nested call. It must be reset
  // at the end, or the next step() would throw.
  Node::frameNumber = ++state_->frameCount;
  auto& scenes = state_->scenes;
  scenes.advanceTransition(seconds);
  if (scenes.showTopScene()) state_->touches.handleNewScene();
  // Asks for the root only now, since the lines above may have ended a transition or changed the
  // scene.
  if (Node* root = state_->inputRoot()) state_->touches.offerIgnoredTouches(*root);
  scheduler().tick(seconds);
  http().poll();
  scenes.update(seconds);
  // Comes after timers, network and scenes, so what they store in this frame is included.
  userDefault().flush();
  if (!state_->isOffScreen || !state_->requestedScreenshots.empty())
    draw(screenCanvas(), 1);
  else if (state_->smallCanvas)
    draw(*state_->smallCanvas, kSmallCanvasScale);
  Node::frameNumber = 0;
}

void Director::draw(Canvas& canvas, float scale) {
  // The scale is applied after the normal mapping to pixels: at 1/32, pixel 320 becomes 10.
  canvas.drawFrame(Affine{scale, 0, 0, scale} * designToFrame(), {0, 0, 0}, [&] {
    // Keeps scenes from drawing into the black bands.
    canvas.pushClip({0, 0, designSize_.width, designSize_.height});
    runAndReportErrors([&] { state_->scenes.draw(canvas); });
    canvas.popClip();
  });
  // The list is emptied first. A callback may request another screenshot, which then waits for the
  // next frame instead of changing the list during the loop.
  for (auto& screenshot : std::exchange(state_->requestedScreenshots, {})) {
    // An absolute path replaces the writable folder here, as the / operator of std::filesystem
    // defines it.
    const auto file = std::filesystem::path(files().writableFolder()) / screenshot.path;
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    const bool isSaved = canvas.savePng(file.c_str());
    if (screenshot.done) runAndReportErrors([&] { screenshot.done(isSaved); });
  }
  canvas.showFrame();
}

void Director::saveScreenshot(std::string path, std::function<void(bool)> done) {
  state_->requestedScreenshots.push_back({std::move(path), std::move(done)});
}

void Director::setDrawsEveryFrame(bool isOn) {
  state_->smallCanvas =
      isOn ? std::make_unique<Canvas>(nullptr, frameSize_ * kSmallCanvasScale) : nullptr;
}

// --- The screen ---

void Director::setDesignResolution(Size designSize, FitPolicy policy) {
  designSize_ = designSize;
  // Gives the design area the shape of the frame. A width of 1280 in a frame of 2560 x 1600 gets a
  // height of 800.
  if (policy == FitPolicy::FixedWidth)
    designSize_.height = frameSize_.height * designSize.width / frameSize_.width;
  state_->scenes.resize(designSize_);
}

void Director::setFrameSize(Size frameSize) {
  // An empty frame would give designToFrame() a scale of 0, which has no inverse for touches.
  if (frameSize.empty()) return;
  frameSize_ = frameSize;
  screenCanvas().resize(frameSize);
  // The small canvas depends on the frame's size, so it is created anew.
  if (state_->smallCanvas) setDrawsEveryFrame(true);
}

Affine Director::designToFrame() const {
  // The smaller scale makes both sides fit. A design of 1280 x 800 in a frame of 1600 x 900 gets
  // 1.125, fills 1440 pixels of the width and leaves a band of 80 on each side. The negative y
  // scale turns the upward axis downward.
  const float scale =
      std::min(frameSize_.width / designSize_.width, frameSize_.height / designSize_.height);
  const Size bands{frameSize_.width - designSize_.width * scale,
                   frameSize_.height - designSize_.height * scale};
  return {scale, 0, 0, -scale, bands.width / 2, frameSize_.height - bands.height / 2};
}

// --- Scenes ---

Scene* Director::getRunningScene() const { return state_->scenes.current(); }
Scene* Director::getTopScene() const { return state_->scenes.topScene(); }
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
  // Remembered before the touch is passed on, since the touch may move the focus or remove the
  // field.
  Weak<Node> previousField = state_->focusedField;
  state_->touches.down(*root, finger, designToFrame().inverted().apply(pixel));
  auto holders = touchHolders(finger);
  // A field that follows the touch keeps its focus. If the touch has already given the focus to
  // another field, dropTextFocus() does nothing.
  if (previousField && std::ranges::find(holders, previousField.get()) == holders.end())
    dropTextFocus(*previousField.get());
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

std::optional<Touch> Director::takeOverTouch(int finger, Node& newHolder) {
  return state_->touches.takeOverTouch(finger, newHolder);
}

void Director::handleWheel(Vec2 pixel, Vec2 notches) {
  auto* root = state_->inputRoot();
  if (!root || isInBackground_) return;
  onInput();
  Node* node = TouchDispatcher::frontNodeAt(*root, designToFrame().inverted().apply(pixel));
  // Only the front node itself is tried; its parents aren't searched for a view that scrolls.
  if (auto* view = dynamic_cast<Scrollable*>(node))
    runAndReportErrors([&] { view->scroll(notches); });
}

void Director::addKeyListener(Node& owner, std::function<void(Key)> listener) {
  state_->keys.addListener(owner, std::move(listener));
}

void Director::handleKey(Key key) {
  if (!isInBackground_) onInput();
  auto* root = state_->inputRoot();
  if (!root || isInBackground_) return;
  // Enter belongs to the focused field, and key listeners don't get it then. All other keys go to
  // them even while a field has the focus.
  if (key != Key::Enter || !focusedField()) return state_->keys.handleKey(*root, key);
  // Calls a copy, because the callback may drop the focus, which clears fieldCallbacks while it
  // still runs.
  if (auto enterPressed = state_->fieldCallbacks.enterPressed) runAndReportErrors(enterPressed);
}

void Director::giveTextFocus(Node& field, TextInput callbacks) {
  // The previous field must lose the focus before the callbacks are replaced, or its focusLost
  // would be gone. If the same field asks again, only its callbacks change.
  if (auto* previousField = state_->focusedField.get(); previousField && previousField != &field)
    dropTextFocus(*previousField);
  state_->focusedField = &field;
  state_->fieldCallbacks = std::move(callbacks);
}

void Director::dropTextFocus(const Node& field) {
  if (state_->focusedField.get() != &field) return;
  // Both are cleared before focusLost is called, so that it may give the focus to another field
  // without this method undoing it.
  state_->focusedField = {};
  if (auto focusLost = std::exchange(state_->fieldCallbacks, {}).focusLost)
    runAndReportErrors(focusLost);
}

const Node* Director::focusedField() const {
  auto* field = state_->focusedField.get();
  // A hidden field gets no input, but it isn't forgotten: once visible again, it still has the
  // focus.
  return field && field->isRunning() && field->isVisibleWithParents() ? field : nullptr;
}

void Director::typeText(std::string_view text) {
  if (auto typed = focusedField() ? state_->fieldCallbacks.typed : nullptr)
    runAndReportErrors([&] { typed(text); });
}

void Director::setUnfinishedText(std::string_view text) {
  if (auto composing = focusedField() ? state_->fieldCallbacks.unfinishedTextChanged : nullptr)
    runAndReportErrors([&] { composing(text); });
}

void Director::editText(TextEdit edit) {
  if (edit == TextEdit::NextField || edit == TextEdit::PreviousField) {
    // Works without a focused field, too, so the first request can choose one.
    if (Node* root = state_->inputRoot())
      runAndReportErrors([&] { moveFocus(*root, focusedField(), edit == TextEdit::NextField); });
    return;
  }
  if (auto edited = focusedField() ? state_->fieldCallbacks.editRequested : nullptr)
    runAndReportErrors([&] { edited(edit); });
}

std::string Director::selectedText() const {
  const auto getSelectedText = focusedField() ? state_->fieldCallbacks.getSelectedText : nullptr;
  return getSelectedText ? getSelectedText() : "";
}

Rect Director::caretBox() const {
  const auto getCaretBox = focusedField() ? state_->fieldCallbacks.getCaretBox : nullptr;
  return getCaretBox ? designToFrame().apply(getCaretBox()) : Rect();
}

// --- Foreground and background ---

void Director::enterBackground() {
  // A repeated call changes nothing, so onBackground is sent once per change.
  if (std::exchange(isInBackground_, true)) return;
  cancelTouches();
  onBackground();
  // Comes after onBackground, so that values stored by its listeners are written, too.
  userDefault().flush();  // the program may be killed there
}

void Director::enterForeground() {
  if (std::exchange(isInBackground_, false)) onForeground();
}
