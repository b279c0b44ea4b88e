#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "screens/UIConnectedState.h"

class Button;
class Image;
class Picture;
class Text;

struct SurveyParameter : StartParameter {
  SurveyParameter() : StartParameter(UIStateCanvas::Canvas, true) {}

  bool IsComplete() const {
    return layout && !options.empty() && optionsImages.size() == options.size();
  }

  std::string name;
  std::string translationKey;        // the end of the keys of its texts
  std::vector<std::string> options;  // as they lie, from left to right
  std::map<std::string, std::shared_ptr<Picture>> optionsImages;  // those that have arrived
  Ref<Template> layout;
};

// An answer that can be tapped.
class SurveyButton : public Component {
  COMPONENT(SurveyButton, Component)

 public:
  void InitializeButton(const std::string& option, Action action);

 private:
  Ref<Text> optionText;
  Ref<Button> surveyButton;
};

class SurveyStateConnector : public UIConnector {
  COMPONENT(SurveyStateConnector, UIConnector)

 public:
  void Init(const SurveyParameter& survey);
  void Choose(Ref<Picture> answer);  // says thank you

  std::vector<Ref<SurveyButton>> optionButtons;

 private:
  void Validate() const override;

  Ref<Text> titleText, descriptionText;
  std::vector<Ref<Image>> optionsImages;  // one for each button
  Ref<Image> chosenImage;
};

// A question with pictures as answers. The server hears which one was taken; nobody has to answer.
class SurveyState : public SolitaireState<SurveyStateConnector, SurveyParameter>,
                    public IClosableUIState {
  COMPONENT(SurveyState, SolitaireState<SurveyStateConnector, SurveyParameter>)

 public:
  void StartState(StartParameterPtr parameter) override;
  void CloseStateOnSystemButton() override { Close(); }
  StartParameterPtr Sample() override;

 private:
  void Fill(SurveyStateConnector& ui) override;
  void CloseWithChoosing(const std::string& option);
};
