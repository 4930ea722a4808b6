import type { OutreachFormSectionProps } from './props';

/** The frame of every section. */
export const OutreachFormSection = ({ step, title, description, children }: OutreachFormSectionProps) => (
  <section aria-label={title}>
    <h3>
      {step} {title}
    </h3>
    {description ? <p>{description}</p> : null}
    {children}
  </section>
);
