import { useEffect, useState, type ReactNode } from 'react';
import { useKbReady } from '@/knowledge-base/use-kb-ready';
import { canAskForFeedback } from './can-ask';
import { QuestionBox, type Question } from './QuestionBox';
import { reportPromptShown } from './shown-marker';

interface InlineFeedbackPromptProps extends Question {
  /** A bar closes automatically, unless the user is typing in it. */
  variant?: 'bar' | 'card';
  /** 0 disables closing automatically. */
  autoHideMs?: number;
  /** Prompts with the same key are reported as shown only once on this device. */
  dedupeKey?: string;
  /** Hides the prompt until the user has a knowledge base. */
  requireKbReady?: boolean;
  onDone?: () => void;
}

/** A question inside a screen. The service decides whether it appears. */
export function InlineFeedbackPrompt({ requireKbReady = false, ...props }: InlineFeedbackPromptProps) {
  const prompt = <Prompt key={`${props.scene} ${props.dedupeKey}`} {...props} />;
  return requireKbReady ? <WhenKbReady>{prompt}</WhenKbReady> : prompt;
}

const WhenKbReady = ({ children }: { children: ReactNode }) => (useKbReady() ? children : null);

function Prompt({
  variant = 'bar',
  autoHideMs = 180_000,
  dedupeKey,
  onDone,
  ...question
}: Omit<InlineFeedbackPromptProps, 'requireKbReady'>) {
  const { scene } = question;
  const [isShown, setShown] = useState(false);
  const [isWriting, setWriting] = useState(false);
  const hidesAfter = variant === 'bar' && autoHideMs > 0 ? autoHideMs : null;

  useEffect(() => {
    let isCurrent = true;
    void canAskForFeedback(scene).then((canAsk) => {
      if (!canAsk || !isCurrent) return;
      setShown(true);
      reportPromptShown(scene, dedupeKey);
    });
    return () => {
      isCurrent = false;
    };
  }, [scene, dedupeKey]);
  useEffect(() => {
    if (!isShown || isWriting || hidesAfter === null) return;
    const timer = setTimeout(() => setShown(false), hidesAfter);
    return () => clearTimeout(timer);
  }, [isShown, isWriting, hidesAfter]);

  if (!isShown) return null;
  return (
    <QuestionBox
      {...question}
      isCard={variant === 'card'}
      onWriting={setWriting}
      onAnswered={() => onDone?.()}
      onDismissed={() => {
        setShown(false);
        onDone?.();
      }}
    />
  );
}
