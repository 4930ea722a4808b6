import { useEffect, useState, type ReactNode } from 'react';
import { useKbReady } from '@/knowledge-base/use-kb-ready';
import { mayAskForFeedback } from './may-ask';
import { QuestionBox, type Question } from './QuestionBox';
import { reportPromptShown } from './shown-marker';

interface InlineFeedbackPromptProps extends Question {
  /** A bar goes away by itself, unless something is being written in it. */
  variant?: 'bar' | 'card';
  /** 0 keeps a bar. */
  autoHideMs?: number;
  /** Under one name the showing is reported once on this device. */
  dedupeKey?: string;
  /** Asks nobody who has no knowledge base yet. */
  requireKbReady?: boolean;
  onDone?: () => void;
}

/** One question inside a screen. The service decides whether it is asked now. */
export function InlineFeedbackPrompt({ requireKbReady = false, ...props }: InlineFeedbackPromptProps) {
  const prompt = <Prompt key={`${props.scene} ${props.dedupeKey}`} {...props} />;
  return requireKbReady ? <OnceKbReady>{prompt}</OnceKbReady> : prompt;
}

const OnceKbReady = ({ children }: { children: ReactNode }) => (useKbReady() ? children : null);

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
    void mayAskForFeedback(scene).then((mayAsk) => {
      if (!mayAsk || !isCurrent) return;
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
