/*
 * Carries out the changes of a deck and keeps the cards of the stock in step with it. DropToDeck
 * decides from the two cards whether a stock weapon is set or two slots are exchanged, and wraps
 * the change in an operation that can apply and undo itself. Set operations go onto a history that
 * UndoLastOperation takes from the back, while an exchange, another job or a recommended deck
 * clears it. Setting, removing and taking back all go through the editor's Put, which writes the
 * slot and then corrects the copy counts on both sides.
 */
#include "features/equipment/deck/WeaponDeckEditor.h"

#include "data/masterdata/MasterDataTable.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

using Deck = DeckCard::Deck;
using Reason = DeckCard::UnequippableReason;

namespace {

constexpr const char* SetCardSound = "SetCard";

std::shared_ptr<WeaponDeckModel> DeckOf(std::shared_ptr<World::JobInfo> job,
                                        std::set<int32_t> updateWeaponIds) {
    // The id is read here because job is moved away in the next statement.
    const auto* const jobSrc = Data::Master().JobTable->Find(job->MasterJobId);
    auto deck = std::make_shared<WeaponDeckModel>(std::move(job), jobSrc, std::move(updateWeaponIds));
    // The stored deck may have fewer or more cards than the job has slots; afterwards there is one
    // card for each slot to drop on.
    deck->FitToSlots();
    return deck;
}

}

// Puts a weapon of the stock into a slot.
class WeaponDeckEditor::SetWeaponOperation final : public IWeaponDeckOperation {
  public:
    // Keeps the former weapon and its stock card before Apply overwrites the slot. Both are read
    // from _dstCard, so they must be declared after it. For an empty slot the kept weapon is null,
    // and Undo empties the slot again.
    SetWeaponOperation(WeaponDeckEditor& editor, DeckCard::Ptr srcCard, DeckCard::Ptr dstCard)
        : _editor(editor),
          _srcCard(std::move(srcCard)),
          _dstCard(std::move(dstCard)),
          _dstCardWeaponInfo(_dstCard->WeaponInfo()),
          _undoApplyResult(editor._stockModel.SearchWeapon(_dstCard->MasterWeaponId())) {}

    DeckCard::Ptr UndoTarget() const override { return _dstCard; }
    DeckCard::Ptr UndoApplyResult() const override { return _undoApplyResult; }

    void Apply() override {
        // At the duplicate limit the slot keeps its weapon and no sound is played.
        if (!_srcCard->IsAtDuplicateLimit()) Put(_srcCard->WeaponInfo());
    }
    void Undo() override { Put(_dstCardWeaponInfo); }

  private:
    void Put(const WeaponPtr& weapon) {
        _editor.Put(*_dstCard, weapon);
        PlayUISound(SetCardSound);
    }

    // Stays valid because an operation lives in the editor's own history or only for the length of
    // a call, and the editor cannot be copied.
    WeaponDeckEditor& _editor;
    const DeckCard::Ptr _srcCard, _dstCard;
    const WeaponPtr _dstCardWeaponInfo;
    const DeckCard::Ptr _undoApplyResult;
};

// Exchanges what two slots hold.
class WeaponDeckEditor::SwapWeaponOperation final : public IWeaponDeckOperation {
  public:
    SwapWeaponOperation(WeaponDeckEditor& editor, DeckCard::Ptr srcCard, DeckCard::Ptr dstCard)
        : _editor(editor),
          _srcCard(std::move(srcCard)),
          _dstCard(std::move(dstCard)),
          _undoApplyResult(editor._stockModel.SearchWeapon(_dstCard->MasterWeaponId())) {}

    DeckCard::Ptr UndoTarget() const override { return _dstCard; }
    DeckCard::Ptr UndoApplyResult() const override { return _undoApplyResult; }

    void Apply() override {
        const DeckTerms& terms = _editor._editDeckModel->Terms();
        // Weapon and count are set aside before the source is overwritten. The counts travel with
        // the weapons, and the stock needs no update, as an exchange changes no number of copies.
        const WeaponPtr weapon = _srcCard->WeaponInfo();
        const int32_t count = _srcCard->EquippedCount();
        _srcCard->SetWeaponModel(_dstCard->WeaponInfo(), terms, _dstCard->EquippedCount());
        _dstCard->SetWeaponModel(weapon, terms, count);
        PlayUISound(SetCardSound);
    }
    // Exchanging twice restores the start: A, B becomes B, A and then A, B again.
    void Undo() override { Apply(); }

  private:
    WeaponDeckEditor& _editor;
    const DeckCard::Ptr _srcCard, _dstCard, _undoApplyResult;
};

WeaponDeckEditor::WeaponDeckEditor(std::shared_ptr<World::JobInfo> job,
                                   const std::vector<WeaponPtr>& weaponBag, std::set<int32_t> updateWeaponIds)
    : _editDeckModel(DeckOf(std::move(job), std::move(updateWeaponIds))),
      _stockModel(weaponBag, *_editDeckModel) {}

void WeaponDeckEditor::ChangeJob(std::shared_ptr<World::JobInfo> job) {
    // The remembered operations hold cards of the old deck, which is replaced below.
    ClearOperationHistory();
    // UpdateWeaponIds() refers into the present deck, but DeckOf takes its set by value, so the
    // copy is made before that deck is let go.
    _editDeckModel = DeckOf(std::move(job), UpdateWeaponIds());
    _stockModel.Apply(*_editDeckModel);
}

void WeaponDeckEditor::ApplyRecommendDeck(const World::WeaponDeckInfo& deck) {
    ClearOperationHistory();
    // With a card for every slot each of them is overwritten, and remembers what was saved there.
    World::WeaponDeckInfo fitted = deck;
    // With 3 leads for 5 slots, two null entries are added and those slots become empty; 6 leads
    // are cut to 5. Fill would otherwise change the number of cards.
    fitted.LeadWeapons.resize(_editDeckModel->LeadWeapons().size());
    fitted.SubWeapons.resize(_editDeckModel->SubWeapons().size());
    _editDeckModel->ApplyRecommendDeck(fitted);
    _stockModel.Apply(*_editDeckModel);
}

void WeaponDeckEditor::CheckForEquippable(const DeckCard* target) {
    _editDeckModel->CheckForSwappable(target);
    _stockModel.CheckForEquippable(target);
}

Reason WeaponDeckEditor::DropToDeck(const DeckCard::Ptr& dragged, const DeckCard::Ptr& dropped) {
    // The reason was set by the last CheckForEquippable, so that must have run for the dragged
    // card before the drop.
    if (!dropped->IsEquippable()) return dropped->UnequipableReason();
    // Moving the main weapon into an empty lead or sub slot would leave the main slot empty. Such
    // a drop changes nothing and gives no reason.
    const bool isSecondMain =
        dropped->IsLeadOrSub() && dropped->IsEmpty() && _editDeckModel->IsMainWeapon(*dragged);
    if (dropped->IsLocked() || dragged->IsEmpty() || isSecondMain) return Reason::None;
    // Between deck and stock the stock card is the source, whichever was dragged: a slot's card
    // dropped on a stock card takes over that weapon. Two stock cards match no branch.
    if (dragged->IsInDeck() && dropped->IsInDeck()) {
        SwapWeapon(dragged, dropped);
    } else if (dragged->DeckType() == Deck::Stock && dropped->IsInDeck()) {
        SetWeapon(dragged, dropped);
    } else if (dragged->IsInDeck() && dropped->DeckType() == Deck::Stock) {
        SetWeapon(dropped, dragged);
    }
    return Reason::None;
}

void WeaponDeckEditor::RemoveWeapon(DeckCard& card) {
    if (!card.IsLeadOrSub() || card.IsEmpty()) return;
    // Removing is not an operation, so it adds nothing to the history.
    Put(card, nullptr);
    // What was put there is out already: there is nothing left to take back.
    const IWeaponDeckOperation* const last = GetLastOperation();
    if (last && last->UndoTarget().get() == &card) ClearOperationHistory();
}

void WeaponDeckEditor::ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const {
    _stockModel.ForceUpdate(masterWeaponId, updateType);
    _editDeckModel->ForceUpdate(masterWeaponId, updateType);
}

void WeaponDeckEditor::SetWeapon(DeckCard::Ptr srcCard, DeckCard::Ptr dstCard) {
    ApplyOperation(std::make_unique<SetWeaponOperation>(*this, std::move(srcCard), std::move(dstCard)), true);
}

void WeaponDeckEditor::SwapWeapon(DeckCard::Ptr card1, DeckCard::Ptr card2) {
    ApplyOperation(std::make_unique<SwapWeaponOperation>(*this, std::move(card1), std::move(card2)), false);
    // Older operations name slots whose weapons may just have moved, so they go too.
    ClearOperationHistory();
}

void WeaponDeckEditor::ApplyOperation(std::unique_ptr<IWeaponDeckOperation> operation, bool memorize) {
    operation->Apply();
    if (memorize) _operationHistory.push_back(std::move(operation));
}

void WeaponDeckEditor::Put(DeckCard& slot, const WeaponPtr& weapon) {
    // Read before the slot is overwritten, as the former weapon loses a copy and its stock card
    // must be counted again.
    const int32_t former = slot.MasterWeaponId();
    // The count of 1 is provisional; the next line sets the true one on each filled card of the
    // deck.
    slot.SetWeaponModel(weapon, _editDeckModel->Terms(), 1);
    _editDeckModel->UpdateEquippedWeaponCount();
    // If weapon 7 replaces weapon 5, the deck has one 5 less and one 7 more, and both stock cards
    // get their new number. An id without a stock card is skipped.
    for (const int32_t id : {former, slot.MasterWeaponId()}) {
        if (const DeckCard::Ptr stock = _stockModel.SearchWeapon(id))
            stock->SetEquippedCount(_editDeckModel->CountEquippedWeapon(id));
    }
}

const IWeaponDeckOperation* WeaponDeckEditor::GetLastOperation() const {
    return HasOperationHistory() ? _operationHistory.back().get() : nullptr;
}

void WeaponDeckEditor::UndoLastOperation() {
    if (!HasOperationHistory()) return;
    // Taken off the history before Undo runs, so whatever Undo sets off no longer finds it there.
    const auto operation = std::move(_operationHistory.back());
    _operationHistory.pop_back();
    operation->Undo();
}

void WeaponDeckEditor::ClearOperationHistory() {
    _operationHistory.clear();
    OnClearOperationHistory();
}

}
