/*
 * Hands the command line, as the platform prepares it, to main_program.
 */
#include "frontend/platform/platform.h"
#include "frontend/program.h"

int main(int count, char **arguments) { main_program(platform_arguments(count, arguments)); }
