import { useEffect, useState } from 'react';
import { GeneralSearchInput } from '@/design/controls/field';
import { useBoard, useBoardState } from '../board/board-context';

const APPLIED_AFTER_MS = 300;

/** Searches once the typing pauses. */
export function SearchBox() {
  const board = useBoard();
  const applied = useBoardState(({ query }) => query.search);
  const [text, setText] = useState(applied);
  const [known, setKnown] = useState(applied);
  // Somebody else has changed it: the filters were cleared, for example.
  if (known !== applied) {
    setKnown(applied);
    if (text.trim() !== applied) setText(applied);
  }
  useEffect(() => {
    const timer = setTimeout(() => board.search(text), APPLIED_AFTER_MS);
    return () => clearTimeout(timer);
  }, [board, text]);
  return <GeneralSearchInput value={text} onChangeText={setText} placeholder="搜索公司、域名、联系人..." />;
}
