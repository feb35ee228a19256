/*
 * Gives each room view the design size and its controller.
 */
#include "module/game/ui/view/VQMatchView.h"

#include "engine/scene/Director.h"

VQMatchView::VQMatchView(PlaySceneController& controller)
    : VQViewGroup(director().getDesignSize()), controller_(controller) {}
