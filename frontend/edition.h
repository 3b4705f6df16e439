// Two programs come from this source. They differ in this alone.
#pragma once

#ifndef VANTORIX_HD
#error "the build says which edition it makes"
#endif
constexpr bool hd_edition = VANTORIX_HD;

constexpr const char *program_title = "Vantorix", *program_version = "1.0.0";
