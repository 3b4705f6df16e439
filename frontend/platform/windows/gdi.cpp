/*
 * Stretches the picture straight onto the window by GDI, then paints the rest of the inside black,
 * with a device context that is taken and given back within the one call.
 */
#include "frontend/platform/window.h"
#include "frontend/platform/windows/game_window.h"

void platform_show_by_gdi(const u32 *picture, int width, int height, const pixel_rectangle &place) {
    BITMAPINFO description = {};
    description.bmiHeader.biSize = sizeof description.bmiHeader;
    description.bmiHeader.biWidth = width;
    description.bmiHeader.biHeight = -height; // the top row first
    description.bmiHeader.biPlanes = 1;
    description.bmiHeader.biBitCount = 32;

    const HDC window = GetDC(game_window);
    SetStretchBltMode(window, COLORONCOLOR);
    StretchDIBits(window, place.left, place.top, place.width, place.height, 0, 0, width, height, picture, &description,
                  DIB_RGB_COLORS, SRCCOPY);

    RECT inside;
    GetClientRect(game_window, &inside);
    // The picture's place is cut out before the fill, which would otherwise cover it.
    ExcludeClipRect(window, place.left, place.top, place.left + place.width, place.top + place.height);
    FillRect(window, &inside, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    ReleaseDC(game_window, window);
}
