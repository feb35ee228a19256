/*
 * Registers the sample game under its id, with its names, folder and zone count.
 */
#include "test/sample/Sample.h"

REGISTER_GAME(Sample, {.id = Sample::kId,
                       .names = {"sample"},
                       .dir = "sample",
                       .domainGrow = {10000, 10001},
                       .lobbyBgSound = "sample.mp3",
                       .zoneCount = 9});
