#pragma once

#include <SDL.h>
#include <map>
#include <memory>

#include "engine/app.h"
#include "engine/frame_pace.h"
#include "engine/render/renderer.h"

namespace kt {

// SDL's side of the app: the window, its OpenGL context, and the devices.
struct App::Window {
    Window(const Options& options, bool fits_screen); // smaller than asked for where the screen is
    ~Window();

    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<Renderer> renderer;
    // For `capture`: a window's own picture is gone once it is shown, an offscreen one keeps its first size.
    std::unique_ptr<Texture> picture;
    std::map<int, SDL_GameController*> pads;
    std::map<int, SDL_Cursor*> cursors;
    int cursor = 0;
    double pixels_per_point = 1;
    bool paced = true; // frames keep to the display's rate
    int display_rate = 60; // Hz
    FramePace pace;
    void read_display_rate();

    // The event as the game knows it; kind TEXT with an empty text where it has no meaning for it. Positions are pixels.
    InputEvent translate(const SDL_Event& event);
    uint16_t modifiers = 0; // held when the last key event happened; SDL's own are those of the end of its queue
};

} // namespace kt
