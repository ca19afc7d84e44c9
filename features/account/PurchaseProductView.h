/*
 * Declares a row of the store's list that holds both a product's values and the scene parts that
 * show them. Whether it has a bonus and whether it is on sale are not stored but read back from
 * those parts, so both answers mean something only after Setup.
 */
#pragma once

#include <cstdint>
#include <string>

#include "network/records/Shops.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// One product in the store's list. It greys out when it is sold out or its sale has ended.
class PurchaseProductView final : public Component {
  public:
    void Setup(const Types::Product& product, Delegate<void(const std::string& productId)> onClick);
    bool IsMatchProductId(const std::string& productId) const {
        return !productId.empty() && productId == _productId;
    }
    const std::string& Name() const { return _name; }
    int64_t Price() const { return _priceAmount; }
    bool HasBonus() const { return _omakeParent->IsActive(); }
    // Tells what UpdateDisplay last set, so an ended sale is noticed here only once the row has
    // been updated.
    bool IsOnSale() const { return !_disableParent->IsActive(); }
    void ConsumeRemainCount();
    // One that is sold out goes to the end.
    void UpdateListOrder();

    void OnCreated() override;
    void OnUpdate() override { UpdateDisplay(); }

    FIELDS(_icon, _productName, _description, _price, _remain, _remainParent, _salesPeriod,
           _salesPeriodParent, _campaignBadge, _purchaseButton, _disableReason, _disableParent, _omakeParent,
           _omakeImage);

  private:
    // Negative on purpose: it fails the test > 0 that shows the remaining count, and also the test
    // == 0 that means sold out.
    static constexpr int64_t Unlimited = -1;

    void UpdateDisplay();
    void Disable(int32_t reasonTextId);

    Ref<AssetImage> _icon, _omakeImage;
    Ref<UITextReference> _productName, _description, _price, _remain, _salesPeriod, _disableReason;
    Ref<SceneObject> _remainParent, _salesPeriodParent, _campaignBadge, _disableParent, _omakeParent;
    Ref<UIButton> _purchaseButton;

    std::string _productId, _name;
    int64_t _priceAmount = 0, _remainCount = Unlimited;
    std::optional<Types::ProductSalesTerm> _productSalesTerm;
    Delegate<void(const std::string&)> _onClick;
};

}
