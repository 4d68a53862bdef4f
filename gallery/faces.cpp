/*
 * Draws forty portraits at each of three sizes, then at each window size the pilot creator and the
 * selection of characters. For the selection, eleven made-up characters are added to the stored
 * registry before the window is opened, so that it finds them there.
 */
#include "engine/base/text.h"
#include "engine/ui/flow.h"
#include "engine/ui/text_field.h"
#include "gallery/in_game.h"
#include "game/core/characters.h"
#include "game/core/pilot_creator.h"
#include "screen/core/portrait.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/windows/character_select.h"

namespace kt {

static void draw_faces(Gallery& gallery) {
    for (const int size : {44, 66, 220}) {
        // Eight portraits across and five down, with gaps of 8 between and around them: at size 44
        // that is 352 + 9 * 8 = 424 wide and 220 + 6 * 8 = 268 high.
        gallery.resize(size * 8 + 72, size * 5 + 48);
        Control& root = gallery.app.view().root();
        root.remove_children();
        auto& faces = root.add<Flow>(8, 8);
        faces.fill_parent(8);
        // The same seed for each size, so the three pictures show the same faces.
        Random random(5);
        for (int i = 0; i < 40; ++i) faces.add<Portrait>(PilotCreator::random_look(random), size);
        gallery.run(0.1);
        gallery.save(strf("faces_%d", size));
    }
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        PilotScreen& screen = open_pilot_screen(in.hud());
        screen.name_edit->set_text("Ilse Quill");
        in.save(strf("faces_creator_%s", name));
        screen.close();
        CharacterRegistry registry = Characters::load_reg();
        Random random(9);
        for (int i = 2; i < 13; ++i) {
            // The running game's entry serves as a pattern, and what must differ is then
            // overwritten.
            CharacterEntry entry = Characters::entry_of(game);
            entry.id = std::to_string(i);
            entry.name = PilotCreator::random_name();
            entry.look = PilotCreator::random_look(random);
            // This gives each a different time, from 8000 back for the first to 48000 for the
            // last.
            entry.played -= 4000 * i;
            entry.is_new = i == 5;
            registry.list.push_back(entry);
        }
        Characters::store_reg(registry);
        open_character_select(in.hud());
        in.save(strf("faces_select_%s", name));
    }
}

static const GalleryTopic FACES{"faces", "portraits, the pilot creator and the characters", draw_faces};

} // namespace kt
