import { Fragment, type ReactNode } from 'react';

/** An address that is too long for its line goes on where one would pause, not in the middle of a name. */
export const withSoftBreaks = (address: string): ReactNode =>
  address.split(/(?<=[@/])(?!\/)|(?=\.)/).map((part, at) => (
    // Parts keep their order.
    <Fragment key={at}>
      {at ? <wbr /> : null}
      {part}
    </Fragment>
  ));
