import { Fragment, type ReactNode } from 'react';

/** Lets long addresses wrap at "@", "/" and ".", instead of inside of a name. */
export const withSoftBreaks = (address: string): ReactNode =>
  address.split(/(?<=[@/])(?!\/)|(?=\.)/).map((part, at) => (
    <Fragment key={at}>
      {at ? <wbr /> : null}
      {part}
    </Fragment>
  ));
