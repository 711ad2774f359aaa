#include "devtools/LookSamples.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Templates.h"
#include "events/base/TokenDispenser.h"
#include "ui/UIService.h"

LOOK_SAMPLE(Tokens, "TokenDispensers/TournamentTokenDispenser_Generic",
            [](GlobalContext& context, const std::string& path) {
                Object& layer = context.rootUI->DialogLayer();
                auto* dispenser = Instantiate<TokenDispenser>(*Templates::Find(path), &layer);
                const Rect screen = layer.WorldRect();
                dispenser->Init({screen.Center().x, screen.max.y - 200},
                                context.uiService->LoadSpriteFromSheet("CommonUI", "regatta_token"));
                dispenser->PlayDispenseAnimation(screen.Center(), 30, {}, {});
            })
