// The jigsaw on the main screen. It remembers how many pieces the player has seen in their places: the others land when
// the picture opens.
#pragma once

#include "events/base/MetaGameButtonUpdater.h"

class JigsawMetaGameButtonUpdater final : public MetaGameButtonUpdater {
    UI_COMPONENT(JigsawMetaGameButtonUpdater, MetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void OnDialogOpened() override;  // also when the picture opens without a tap
    int32_t NumNewPieces() const;

private:
    int32_t PiecesFound() const;

    int32_t numJigsawPiecesWhenDialogOpened = 0;
};
