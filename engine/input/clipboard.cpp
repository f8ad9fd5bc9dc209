/*
 * Reads and writes SDL's clipboard, with a string in its place while SDL's video is not running.
 */
#include "engine/input/clipboard.h"

#include <SDL.h>

namespace {
std::string withoutWindow;
}

std::string Clipboard::Get() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return withoutWindow;
    char* const text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Clipboard::Set(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
    // Kept in both cases, so Get still finds it after the window has closed.
    withoutWindow = text;
}
