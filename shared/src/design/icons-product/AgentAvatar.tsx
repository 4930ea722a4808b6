import type { CSSProperties } from 'react';
import {
  AGENT_AVATAR_IMAGE_SCALE,
  getOutreachAvatarSource,
  isOutreachAvatarId,
  resolveAgentAvatar,
  resolveAgentAvatarBackgroundColor,
  resolveAgentAvatarInitial,
} from '../values/agent-avatar';
import styles from './agent-avatar.module.css';

export interface AgentAvatarProps {
  avatarUrl?: string | null;
  name?: string | null;
  size: number;
  borderRadius?: number;
  backgroundColor?: string;
  emojiFontSize?: number;
  style?: CSSProperties;
}

/** The avatar of an agent: its picture, the first letter of its name, or an emoji. */
export function AgentAvatar(props: AgentAvatarProps) {
  const { avatarUrl, name, size, borderRadius = Math.round(size / 4), backgroundColor, style } = props;
  const initial = resolveAgentAvatarInitial(name);
  const emoji = resolveAgentAvatar({ avatar_url: avatarUrl });
  const box = (background: string | undefined, more?: CSSProperties): CSSProperties => ({
    width: size,
    height: size,
    lineHeight: `${size}px`,
    borderRadius,
    background: backgroundColor ?? background,
    ...more,
    ...style,
  });

  if (avatarUrl && isOutreachAvatarId(avatarUrl)) {
    const side = Math.round(size * AGENT_AVATAR_IMAGE_SCALE);
    return (
      <span className={styles['box']} style={box('var(--c-bg-3)')}>
        <img src={getOutreachAvatarSource(avatarUrl.trim()).uri} width={side} height={side} alt="" />
      </span>
    );
  }
  if (initial) {
    return (
      <span
        className={`${styles['box']} ${styles['letter']}`}
        style={box(undefined, { fontSize: Math.round(size * 0.42) })}
      >
        {initial}
      </span>
    );
  }
  const fontSize = props.emojiFontSize ?? Math.round(size * 0.6);
  return (
    <span className={styles['box']} style={box(resolveAgentAvatarBackgroundColor(emoji), { fontSize })}>
      {emoji}
    </span>
  );
}
