import { useEffect, useState } from 'react';
import { GeneralSearchInput } from '@/design/controls/field';
import { useBoard, useBoardState } from '../board/board-context';

const DEBOUNCE_MS = 300;

/** Searches when the user stops typing. */
export function SearchBox() {
  const board = useBoard();
  const applied = useBoardState(({ query }) => query.search);
  const [text, setText] = useState(applied);
  const [lastApplied, setLastApplied] = useState(applied);
  // The query was changed elsewhere, for example by clearing the filters.
  if (lastApplied !== applied) {
    setLastApplied(applied);
    if (text.trim() !== applied) setText(applied);
  }
  useEffect(() => {
    const timer = setTimeout(() => board.search(text), DEBOUNCE_MS);
    return () => clearTimeout(timer);
  }, [board, text]);
  return <GeneralSearchInput value={text} onChangeText={setText} placeholder="搜索公司、域名、联系人..." />;
}
