/*
 * Lets the back key close the screen, unless a subclass overrides it.
 */
#include "module/sdk/scenestack/SceneController.h"

#include "module/sdk/scenestack/SceneStack.h"

void SceneController::onBackPressed() { sceneStack().pop(); }
