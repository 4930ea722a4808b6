import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { listLayout } from './layout';
import { usePages } from './use-pages';

testService({ as: 'complete' });
const layout = listLayout({}, { isPhone: false, width: 1000, isShortViewport: false });

function List({ listKey }: { listKey: string }) {
  const pages = usePages({ layout, count: 100, listKey, isReady: true });
  return (
    <div ref={pages.scroller} role="list" onScroll={pages.onScroll}>
      <button type="button" onClick={() => pages.showPage(3)}>
        {pages.page}
      </button>
    </div>
  );
}
const screenOf = (listKey: string | null) => (
  <ClientStores>{listKey === null ? null : <List listKey={listKey} />}</ClientStores>
);
const place = () => [screen.getByRole('button').textContent, screen.getByRole('list').scrollTop];
const scrollTo = (scrollTop: number) => fireEvent.scroll(screen.getByRole('list'), { target: { scrollTop } });

test('restores the scroll position; other lists and pages start at the top', () => {
  const { rerender } = render(screenOf('all'));
  const comeBackTo = (listKey: string) => {
    rerender(screenOf(null));
    rerender(screenOf(listKey));
  };
  scrollTo(200);
  fireEvent.click(screen.getByRole('button'));
  expect(place()).toEqual(['3', 0]);
  scrollTo(300);
  comeBackTo('all');
  expect(place()).toEqual(['3', 300]);
  comeBackTo('Poland');
  expect(place()).toEqual(['1', 0]);
  comeBackTo('Poland');
  expect(place()).toEqual(['1', 0]);
});
