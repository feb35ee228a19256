// The lottery of gold fish, and the tip that comes before it until the player has seen enough of it
// for today.
#pragma once

void showPhoneCharge();
