#include "frontend/input.h"

void host_key_down(int, bool) {}
void host_key_up(int) {}
void host_focus_lost() {}
void host_queue_hotkey(hotkey_action) {}
hotkey_action host_pop_hotkey() { return no_action; }
void host_parse_script(std::string_view) {}
void host_poll_input() {}
