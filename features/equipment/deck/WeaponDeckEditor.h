#pragma once

#include "features/equipment/deck/WeaponStockModel.h"

namespace Tovanel::UI {

// One change of the deck.
class IWeaponDeckOperation {
  public:
    virtual ~IWeaponDeckOperation() = default;

    // The slot that an undo changes, and the stock's card of what comes back there: null for nothing.
    virtual DeckCard::Ptr UndoTarget() const = 0;
    virtual DeckCard::Ptr UndoApplyResult() const = 0;

    virtual void Apply() = 0;
    virtual void Undo() = 0;
};

// The deck, the stock, and all that a player can do between them, without any view. Whatever is done, every
// card's count stays that of its weapon's copies in the deck.
class WeaponDeckEditor {
  public:
    WeaponDeckEditor(std::shared_ptr<World::JobInfo> job, const std::vector<WeaponPtr>& weaponBag,
                     std::set<int32_t> updateWeaponIds);
    WeaponDeckEditor(const WeaponDeckEditor&) = delete;

    // Another one after ChangeJob.
    const std::shared_ptr<WeaponDeckModel>& EditDeckModel() const { return _editDeckModel; }
    WeaponStockModel& StockModel() { return _stockModel; }
    const std::set<int32_t>& UpdateWeaponIds() const { return _editDeckModel->Terms().UpdateWeaponIds; }

    // To that job's stored deck: what was not saved is lost.
    void ChangeJob(std::shared_ptr<World::JobInfo> job);
    void ApplyRecommendDeck(const World::WeaponDeckInfo& deck);

    // The reasons of all cards, for the one in hand or for none.
    void CheckForEquippable(const DeckCard* target);
    // Gives the reason of `dropped`, if it has one: then nothing has changed.
    DeckCard::UnequippableReason DropToDeck(const DeckCard::Ptr& dragged, const DeckCard::Ptr& dropped);
    // Empties a lead or sub slot.
    void RemoveWeapon(DeckCard& card);
    void ForceUpdate(int32_t masterWeaponId, DeckCard::UpdateType updateType) const;

    // Only weapons that came from the stock can be taken back, and only until slots are exchanged, or theirs
    // is emptied.
    bool HasOperationHistory() const { return !_operationHistory.empty(); }
    const IWeaponDeckOperation* GetLastOperation() const;
    void UndoLastOperation();
    void ClearOperationHistory();
    // Nothing uses it yet.
    Delegate<void()> OnClearOperationHistory;

  private:
    class SetWeaponOperation;
    class SwapWeaponOperation;

    void SetWeapon(DeckCard::Ptr srcCard, DeckCard::Ptr dstCard);
    void SwapWeapon(DeckCard::Ptr card1, DeckCard::Ptr card2);
    void ApplyOperation(std::unique_ptr<IWeaponDeckOperation> operation, bool memorize);
    void Put(DeckCard& slot, const WeaponPtr& weapon);

    std::shared_ptr<WeaponDeckModel> _editDeckModel;
    WeaponStockModel _stockModel;
    std::vector<std::unique_ptr<IWeaponDeckOperation>> _operationHistory;
};

}
