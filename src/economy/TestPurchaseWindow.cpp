/*
 * Shows a product with its price and three buttons, and reports the chosen one through onPay or
 * onFail. Each button goes through End, which lets the first choice win, hides the window and
 * passes the choice on 0.3 seconds later.
 */
#include "economy/TestPurchaseWindow.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Text.h"
#include "engine/Timer.h"

DESCRIBE(TestPurchaseWindow, productText, priceText, pay, cancel, fail)

void TestPurchaseWindow::Validate() const {
  if (!pay || !cancel || !fail) throw std::runtime_error("Some of its buttons are missing");
}

void TestPurchaseWindow::Open(
    const StoreProduct& product, Action onPay, Callback<const std::string&> onFail) {
  productText->SetText(product.localizedTitle);
  priceText->SetText(product.localizedPriceString);
  pay->SetListener(Do([this, onPay] { End(onPay); }));
  cancel->SetListener(Do([this, onFail] { End(Do([onFail] { onFail("UserCancelled"); })); }));
  fail->SetListener(Do([this, onFail] { End(Do([onFail] { onFail("PaymentDeclined"); })); }));
  Get<Animator>().Trigger("Show");
}

void TestPurchaseWindow::End(Action then) {
  constexpr double secondsToHide = 0.3;
  if (std::exchange(hasEnded, true)) return;
  Get<Animator>().Trigger("Hide");
  Get<CanvasGroup>().blocksTaps = false;
  // The choice is reported only after the pause, which leaves Hide its time, and before the window
  // is destroyed.
  AfterReal(secondsToHide, Do([this, then = std::move(then)] {
    then();
    Owner().Destroy();
  }));
}
