import { useState, type CSSProperties } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import type { PromoCardConfig } from './use-promo-cards';
import styles from './promo-card.module.css';

const SecondLine = ({ line2 = '', line2Highlight, highlightText: points }: PromoCardConfig) =>
  points ? (
    <p>
      领取 <strong>{points}</strong> 小鱼干
    </p>
  ) : (
    <p>
      {line2Highlight ? <strong>{line2Highlight}</strong> : null}
      {line2Highlight && line2 ? ' ' : ''}
      {line2}
    </p>
  );

/** Content of a promotion card. */
export function PromoCardContent({ config }: { config: PromoCardConfig }) {
  const { Icon, corner, badge, line1, qrAddress, backgroundColor, borderColor, accentColor } = config;
  const style = {
    '--accent': accentColor,
    backgroundColor,
    ...(borderColor ? { border: `1px solid ${borderColor}` } : {}),
  } as CSSProperties;
  return (
    <div className={styles.card} style={style} data-badge={badge ? '' : undefined}>
      {corner ? (
        <span className={styles.corner}>{corner}</span>
      ) : config.id === 'qr' ? null : (
        <Icon className={styles.cornerIcon} strokeWidth={1.5} aria-hidden />
      )}
      {badge ? (
        <p className={styles.badge}>
          <span>{badge.label}</span>
          {badge.title}
        </p>
      ) : null}
      <p>{line1}</p>
      <SecondLine {...config} />
      {qrAddress ? <img src={qrAddress} width={80} height={80} alt="客服微信二维码" /> : null}
    </div>
  );
}

/** The full card; a button if it has an action. */
export const WidePromoCard = ({ config }: { config: PromoCardConfig }) =>
  config.onPress ? (
    <GeneralPressable className={styles.press} onPress={() => config.onPress?.()}>
      <PromoCardContent config={config} />
    </GeneralPressable>
  ) : (
    <PromoCardContent config={config} />
  );

export function CompactPromoIcon({ config }: { config: PromoCardConfig }) {
  const { Icon, accentColor, qrAddress } = config;
  const [hasFailed, setFailed] = useState(false);
  return qrAddress && !hasFailed ? (
    <img
      className={styles.code}
      src={qrAddress}
      width={24}
      height={24}
      alt=""
      onError={() => setFailed(true)}
    />
  ) : (
    <Icon size={24} strokeWidth={1.75} color={accentColor} aria-hidden />
  );
}
