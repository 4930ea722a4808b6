import type { MouseEvent, ReactNode } from 'react';

interface OutsideLinkProps {
  href: string;
  title?: string | undefined;
  className?: string | undefined;
  /** Opens the address, usually after a confirmation. Called for left and middle clicks. */
  onOpen: () => void;
  children: ReactNode;
}

/** A link to a web, mail or telephone address. A right click offers to copy it. */
export function OutsideLink({ href, onOpen, children, ...rest }: OutsideLinkProps) {
  const open = (event: MouseEvent) => {
    event.preventDefault();
    onOpen();
  };
  return (
    <a
      href={href}
      {...rest}
      target="_blank"
      rel="noopener noreferrer"
      onClick={open}
      onAuxClick={(event) => {
        if (event.button === 1) open(event);
      }}
    >
      {children}
    </a>
  );
}
