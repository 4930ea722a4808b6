import { Fragment, type ReactNode } from 'react';

/** Converts line breaks to `<br>`: word processors turn plain line breaks in copied HTML into spaces. */
export const withBreaks = (text: string): ReactNode =>
  text.includes('\n')
    ? text.split(/\r?\n/).map((line, index) => (
        <Fragment key={index}>
          {index ? <br /> : null}
          {line}
        </Fragment>
      ))
    : text;
