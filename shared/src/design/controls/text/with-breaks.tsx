import { Fragment, type ReactNode } from 'react';

/** Breaks of their own, as text programs read the end of a line in a copied text as a blank. */
export const withBreaks = (text: string): ReactNode =>
  text.includes('\n')
    ? text.split(/\r?\n/).map((line, at) => (
        // Lines keep their order.
        <Fragment key={at}>
          {at ? <br /> : null}
          {line}
        </Fragment>
      ))
    : text;
