// The picture of the jigsaw: pieces that were found, places of the others, and the rewards on the way. New pieces fly
// to their places while the player looks.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/progress.h"
#include "schema/tournaments.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

class MetaGameMarkerProgressBar;
class PrizeRow;

class JigsawMetaGamePiece final : public Component {
    UI_COMPONENT(JigsawMetaGamePiece, Component)
public:
    void SetImage(const GlobalContext& context, const std::string& sheet, const std::string& sprite, bool collected,
                  Image& shadowBelow);
    void Hide();
    void ShowNewCollectedPiece();  // it flies to its place

private:
    Ref<Image> image;
    Ref<SimpleAnimation> newPieceAnimation;
    Ref<Object> newPieceEffect;

    Ref<Image> shadow;  // below all pieces
};

class JigsawGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(JigsawGameDialog, EventDialog)
public:
    void Init(const JigsawLottoTournamentMetaGameTemplate& event, Action whenClosed);
    void ShowNewJigsawPieces(int32_t numNewPieces);
    void UpdateProgress();  // a stage was paid
    void PlayerCurrencyChanged(CurrencyType type) override { currencyDisplays.Refresh(type); }

protected:
    void OnEventOver() override { hintObject->SetActive(false); }

private:
    void ShowPicture();
    void ArrangePieces();
    void InitProgressBar();
    Routine WaitForPicture();
    Routine LandNewPieces(std::vector<Ref<JigsawMetaGamePiece>> newPieces);
    Routine Celebrate();
    void OnStageClicked(int index, Vec2 position);

    int32_t PiecesFound() const;
    std::vector<int32_t> CollectedPieceNumbers() const;  // in the order in which they came

    Ref<MetaGameMarkerProgressBar> progressBar;
    Ref<PrizeRow> stageRewards;
    std::vector<Ref<Image>> places, shadows;
    std::vector<Ref<JigsawMetaGamePiece>> puzzlePieces;
    Ref<Object> pictureArea, waitingObject, hintObject;
    Ref<Animator> completeAnimator;
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    CurrencyDisplayDictionary currencyDisplays;

    Shared<JigsawLottoTournamentMetaGameTemplate> jigsaw;
    int32_t newPiecesToShow = 0;  // until there is a picture
    bool isLanding = false;
};
