import { Check } from 'lucide-react';
import type { ReactNode } from 'react';
import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { useLoginContext } from '../login-store';
import { TermsLink } from './TermsLink';
import styles from './terms.module.css';

interface AgreedToTermsProps {
  center?: boolean;
  /** Replaces the default sentence. */
  textComponent?: ReactNode;
  /** The state of the checkbox, if the caller controls it instead of the sign-in store. */
  checked?: boolean;
  setChecked?: (checked: boolean) => void;
}

/** The checkbox for agreeing to the terms. Only the circle toggles it, as the text contains links. */
export function AgreedToTerms({ center = false, textComponent, checked, setChecked }: AgreedToTermsProps) {
  const agreed = useLoginContext((state) => state.agreedToTerms);
  const setAgreed = useLoginContext((state) => state.setAgreedToTerms);
  const openExternalUrl = useOpenExternalUrl();
  const ticked = checked ?? agreed;
  return (
    <div className={classes(styles.line, center && styles.centered)}>
      <GeneralPressable
        className={styles.tick}
        accessibilityRole="checkbox"
        accessibilityLabel="已阅读并同意用户协议和隐私政策"
        webDomProps={{
          'aria-checked': ticked,
          // Keeps the focus in the input, which would otherwise show an error for being empty.
          onMouseDown: (event) => event.preventDefault(),
        }}
        hoverEnabled={false}
        onPress={() => (checked === undefined ? setAgreed(!ticked) : setChecked?.(!ticked))}
      >
        <span className={classes(styles.circle, ticked && styles.ticked)}>
          {ticked ? <Check size={11} strokeWidth={3.5} aria-hidden /> : null}
        </span>
      </GeneralPressable>
      {textComponent ?? (
        <span>
          已阅读并同意 澜策 的{' '}
          <TermsLink text="用户协议" onPress={() => openExternalUrl(serviceWebAddress('/terms'))} /> 和{' '}
          <TermsLink text="隐私政策" onPress={() => openExternalUrl(serviceWebAddress('/privacy'))} />
        </span>
      )}
    </div>
  );
}
