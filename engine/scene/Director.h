// Runs the frames: input, sockets, timers, actions, drawing. Knows the scene that is shown and
// those beneath it, the size of the screen, and whether the app is in front.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TextInput.h"

enum class FitPolicy {
  FixedWidth,  // the design width fills the frame; the height follows the frame's shape
  ShowAll,     // all of the design area is seen, with empty bands where the shapes differ
};

enum class Key { Back, Menu, Enter };

class Director {
 public:
  Director(Size frame, bool offScreen);
  ~Director();

  // One frame. The window's loop gives it real time; tests and walks any time they like.
  void step(double seconds);
  void quit() { quitting_ = true; }
  bool isQuitting() const { return quitting_; }

  // --- The screen ---
  void setDesignResolution(Size design, FitPolicy policy);
  Size getDesignSize() const { return design_; }
  Size getFrameSize() const { return frame_; }
  // The screens stay as they were laid out; a frame of another shape shows bands beside them.
  void setFrameSize(Size frame);
  Affine designToFrame() const;  // design points (y up) to pixels of the frame (y down)

  // --- Scenes. A change takes effect in the next frame; of two in one frame the last wins. ---
  Scene* getRunningScene() const;
  // The one that is shown from the next frame on, when a change was asked for.
  Scene* getComingScene() const;
  void replaceScene(Ref<Scene> scene, Transition transition = {});
  void pushScene(Ref<Scene> scene);
  void popScene();
  void endScenes();  // all of them, at once: the program ends or begins anew
  bool isInTransition() const;

  // --- Fingers and keys, in pixels of the frame; the host's window and the walks call these ---
  void touchDown(int finger, Vec2 pixel);
  void touchMove(int finger, Vec2 pixel);
  void touchUp(int finger, Vec2 pixel);
  void cancelTouch(int finger);  // it is not there any more, and nobody saw it go
  void cancelTouches();
  std::vector<Node*> touchHolders(int finger) const;  // front to back
  // A finger that is still down, while what held it has left the scene, goes on here.
  std::optional<Touch> takeTouch(int finger, Node& holder);
  void wheelTurned(Vec2 pixel, Vec2 notches);  // scrolls what lies there
  void keyReleased(Key key);
  Signal<> onInput;                       // a finger or a key, whoever gets it: somebody is there
  void textTyped(std::string_view text);  // to the field that has the focus
  void textComposed(std::string_view text);
  void textEdited(TextEdit edit);
  std::string textSelected() const;  // what may be copied
  Rect textPlace() const;            // where it goes, in pixels of the frame
  // A field takes the focus, and with it the keyboard; the one before hears that it is lost. A
  // touch that the field does not hold takes the focus away.
  void takeTextFocus(Node& field, TextInput input);
  void dropTextFocus(const Node& field);
  const Node* textFocus() const;
  // The listener in front gets the key, and nobody else; see Keys.h.
  void addKeyListener(Node& owner, std::function<void(Key)> listener);

  // --- The app's life. In the background no frame runs; step() only lets transfers go on. ---
  void enterBackground();
  void enterForeground();
  bool isInBackground() const { return background_; }
  Signal<> onBackground, onForeground;
  Signal<> onBackgroundTick;  // about once a second there, where nothing else runs

  // Writes the next drawn frame into a PNG, under the writable folder unless the path is absolute;
  // off screen this is what makes a frame be drawn.
  void capture(std::string path, std::function<void(bool saved)> done = {});
  // Off screen: every frame is drawn, small, though nobody sees it. What is there only between two
  // pictures is drawn then, too.
  void drawAll(bool all);

 private:
  void draw(Canvas& canvas, float scale);

  struct State;
  std::unique_ptr<State> state_;
  Size design_{1280, 720}, frame_;
  bool quitting_ = false, background_ = false;
};

Director& director();
