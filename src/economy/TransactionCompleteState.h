#pragma once

#include "economy/ShopPackage.h"
#include "engine/Routine.h"
#include "player/CreditsScreen.h"

class Image;
class Text;
class Vector3Variable;

enum class TransactionCompleteWindowType { Normal, Bonus };

struct TransactionCompleteStateParameter : StartParameter {
  using StartParameter::StartParameter;

  ShopPackage packageBought;
  std::vector<RewardWrapper> bonus;  // what a bonus offer adds: a second window shows it
  TransactionCompleteWindowType type = TransactionCompleteWindowType::Normal;
  Action onHideAction;
};

// A reward in it, with its amount and name.
class TransactionCompleteSlot : public Component {
  COMPONENT(TransactionCompleteSlot, Component)

 public:
  void InitSlot(const RewardWrapper& reward);

  Ref<Image> image;

 private:
  Ref<Text> bigCounter, smallCounter, descriptionText;
};

class TransactionCompleteStateConnector : public UIConnector {
  COMPONENT(TransactionCompleteStateConnector, UIConnector)

 public:
  void Init(const ShopPackage& bought, Action close);

  Ref<CreditsPanel> creditsPanel;

 private:
  void Validate() const override;
  void SetContentPack(const ShopPackage& bought);

  // Called by the layout's clips.
  void ShowEffects();
  void Close() { onClose(); }

  Routine ShowEffectCO();  // the rewards fly to the play button

  Ref<Text> currencyAmount;
  Ref<SceneObject> coins, coinSymbol, slotsParent;
  Ref<Template> transactionCompleteSlot, coinsEffectTemplate, boosterEffectTemplate;
  Ref<Vector3Variable> playAnchorPosition;  // of the garden's play button: rewards fly there
  std::vector<Ref<TransactionCompleteSlot>> transactionSlots;
  int scAmount = 0;
  Action onClose;
};

// "Thank you": shows what was bought. The player has it already.
class TransactionCompleteState
    : public CreditsScreen<TransactionCompleteStateConnector, TransactionCompleteStateParameter> {
  COMPONENT(TransactionCompleteState,
      CreditsScreen<TransactionCompleteStateConnector, TransactionCompleteStateParameter>)

 public:
  void StartState(StartParameterPtr parameter) override;
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next one may look otherwise
  bool isClosingAutomatically() const override { return true; }
  bool unloadUnusedAssets() const override { return false; }
  StartParameterPtr Sample() override;

 private:
  void Fill(TransactionCompleteStateConnector& ui) override;
  void OnHide();

  std::string bonusTemplateResource;
};
