import { ArrowUp } from 'lucide-react';
import { Spinner } from '@/design/controls/loading';
import { commitComposition } from '@/design/controls/input/composition';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import styles from './send-button.module.css';

interface Props {
  /** "stopping": the stop request is pending; if it fails, the state returns to "busy". */
  state: 'ready' | 'idle' | 'waiting' | 'busy' | 'stopping';
  onSend: () => void;
  onStop: () => void;
}

// Keeps the focus in the text box and commits the word that an input method is composing.
const keepFocus = {
  onMouseDown: (event: React.MouseEvent) => {
    event.preventDefault();
    commitComposition();
  },
};

export function SendButton({ state, onSend, onStop }: Props) {
  if (state === 'busy' || state === 'stopping')
    return (
      <GeneralPressable
        className={classes(styles.button, styles.stop)}
        accessibilityLabel="停止"
        disabled={state === 'stopping'}
        // The second click of a double click on "发送", which was in the same place.
        onPress={({ detail }) => {
          if (detail < 2) onStop();
        }}
        webDomProps={keepFocus}
      >
        <i aria-hidden />
      </GeneralPressable>
    );
  return (
    <GeneralPressable
      className={styles.button}
      accessibilityLabel="发送"
      disabled={state !== 'ready'}
      disabledOpecity={1}
      onPress={onSend}
      webDomProps={keepFocus}
    >
      {state === 'waiting' ? (
        <Spinner size={16} color="#fff" />
      ) : (
        <ArrowUp size={18} strokeWidth={2.4} aria-hidden />
      )}
    </GeneralPressable>
  );
}
