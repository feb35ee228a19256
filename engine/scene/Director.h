// Runs each frame of the program: timers, network, actions and drawing. Also manages the stack of
// scenes, the resolution, touches, keys and the text focus.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TextInput.h"

enum class FitPolicy {
  FixedWidth,  // the design width fills the frame; the design height adapts to it
  ShowAll,     // the whole design area is visible, with black bands if the shapes differ
};

enum class Key { Back, Menu, Enter };

class Director {
 public:
  Director(Size frameSize, bool isOffScreen);
  ~Director();

  // Runs one frame. `seconds` is the time since the previous one; tests and walks choose it freely.
  void step(double seconds);
  void quit() { isQuitting_ = true; }
  bool isQuitting() const { return isQuitting_; }
  bool isOffScreen() const;

  // --- The screen ---
  void setDesignResolution(Size designSize, FitPolicy policy);
  Size getDesignSize() const { return designSize_; }
  Size getFrameSize() const { return frameSize_; }
  // Screens keep their layout. If the shape changes, there are black bands beside them.
  void setFrameSize(Size frameSize);
  Affine designToFrame() const;  // from design points (y up) to pixels of the frame (y down)

  // --- The stack of scenes. A change takes effect in the next frame. ---
  Scene* getRunningScene() const;
  // The scene on top of the stack, which the next frame will show.
  Scene* getTopScene() const;
  void replaceScene(Ref<Scene> scene, Transition transition = {});
  void pushScene(Ref<Scene> scene);
  void popScene();
  void endScenes();  // removes all of them now, when the program ends or restarts
  bool isInTransition() const;

  // --- Touches and keys, from the window or a walk. Positions are pixels of the frame. ---
  void touchDown(int finger, Vec2 pixel);
  void touchMove(int finger, Vec2 pixel);
  void touchUp(int finger, Vec2 pixel);
  void cancelTouch(int finger);  // it has ended, but the window missed that
  void cancelTouches();
  std::vector<Node*> touchHolders(int finger) const;  // the nodes that follow it, front to back
  // Passes a touch on to another node, if the nodes that followed it have left the scene.
  std::optional<Touch> takeOverTouch(int finger, Node& newHolder);
  void handleWheel(Vec2 pixel, Vec2 notches);  // scrolls the view at that pixel
  void handleKey(Key key);
  Signal<> onInput;                               // any touch, key or wheel: the player is active
  void typeText(std::string_view text);           // to the field that has the focus
  void setUnfinishedText(std::string_view text);  // displays what an input method hasn't finished
  void editText(TextEdit edit);
  std::string selectedText() const;  // for copying; empty for a password
  Rect caretBox() const;             // where an input method puts its suggestions
  // Gives the keyboard to a text field. The previous field loses it: its TextInput::focusLost is
  // called. The next touch outside of the field also ends the focus.
  void giveTextFocus(Node& field, TextInput callbacks);
  void dropTextFocus(const Node& field);
  const Node* focusedField() const;
  // Only the frontmost listener gets a key, see Keys.h.
  void addKeyListener(Node& owner, std::function<void(Key)> listener);

  // --- Foreground and background. In the background, step() only continues HTTP transfers. ---
  void enterBackground();
  void enterForeground();
  bool isInBackground() const { return isInBackground_; }
  Signal<> onBackground, onForeground;
  Signal<> onBackgroundTick;  // about once a second in the background, where timers stand still

  // Saves the next frame as a PNG file. A relative path is below the writable folder. Off screen,
  // only frames that are saved are drawn.
  void saveScreenshot(std::string path, std::function<void(bool isSaved)> done = {});
  // Off screen, also draws the frames that aren't saved, but very small. So tests notice errors in
  // what is visible only between two saved pictures.
  void setDrawsEveryFrame(bool isOn);

 private:
  void draw(Canvas& canvas, float scale);

  struct State;
  std::unique_ptr<State> state_;
  Size designSize_{1280, 720}, frameSize_;
  bool isQuitting_ = false, isInBackground_ = false;
};

Director& director();
