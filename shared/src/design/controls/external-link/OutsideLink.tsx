import type { MouseEvent, ReactNode } from 'react';

interface OutsideLinkProps {
  href: string;
  title?: string | undefined;
  className?: string | undefined;
  /** Opens it, and may ask before. The middle button does the same. */
  onOpen: () => void;
  children: ReactNode;
}

/** A web, mail or telephone address. The right button copies it. */
export function OutsideLink({ href, onOpen, children, ...look }: OutsideLinkProps) {
  const open = (event: MouseEvent) => {
    event.preventDefault();
    onOpen();
  };
  return (
    <a
      href={href}
      {...look}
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
