// What the hotkeys do, between two fields; each tells the player in a message on the picture.
#pragma once

void host_hotkeys();
