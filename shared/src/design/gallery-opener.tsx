import { useState, type ReactNode } from 'react';
import { NextStepButton } from './controls/step-button';

/** A gallery state with a button that opens a dialog or another overlay. */
export const opener = (text: string, draw: (visible: boolean, close: () => void) => ReactNode) =>
  function Opener() {
    const [visible, setVisible] = useState(false);
    return (
      <>
        <NextStepButton
          text={text}
          borderRadius={8}
          paddingVertical={8}
          textSize={14}
          onPress={() => setVisible(true)}
        />
        {draw(visible, () => setVisible(false))}
      </>
    );
  };
