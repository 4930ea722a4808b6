import { useState, type ReactNode } from 'react';
import { NextStepButton } from './controls/step-button';

/** A state of the gallery that is opened with a button; it is told whether it is open and how to close itself. */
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
