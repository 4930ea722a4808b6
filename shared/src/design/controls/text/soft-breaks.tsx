import { Fragment, type ReactNode } from 'react';

/** Lets long addresses wrap at "@", "/" and ".", instead of inside of a name. */
export const withSoftBreaks = (address: string): ReactNode =>
  address.split(/(?<=[@/])(?!\/)|(?=\.)/).map((part, index) => (
    <Fragment key={index}>
      {index ? <wbr /> : null}
      {part}
    </Fragment>
  ));
