import { useId, type ReactNode } from 'react';

/**
 * Line icons that lucide-react lacks. Gradients and clip paths get a unique id in each instance: with a shared id, all
 * instances lose them when the first one is hidden.
 */

const INK = '#2D3644';

interface IconProps {
  size?: number;
  color?: string;
}

function Drawing({
  size,
  box,
  className,
  children,
}: {
  size: number;
  box: string;
  className?: string | undefined;
  children: ReactNode;
}) {
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox={box}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      {children}
    </svg>
  );
}

export const Paperclip = ({ size = 16, color = INK }: IconProps) => (
  <Drawing size={size} box="0 0 16 16">
    <path
      stroke={color}
      strokeWidth="1.33333"
      d="M14.3 7.37 8.17 13.5a4 4 0 0 1-5.67-5.67l5.72-5.71a2.67 2.67 0 1 1 3.78 3.78L6.28 11.6a1.33 1.33 0 1 1-1.89-1.88l5.66-5.66"
    />
  </Drawing>
);

export const UserStar = ({ size = 20 }: { size?: number }) => (
  <Drawing size={size} box="0 0 20 20">
    <g stroke={INK} strokeWidth="1.66667">
      <circle cx="7.5" cy="5.83" r="3.33" />
      <path d="M1.67 17.5v-1.25a4.17 4.17 0 0 1 4.16-4.17h2.5" />
    </g>
    <path
      stroke={INK}
      strokeWidth="1.33"
      d="m14.17 10.1 1.2 2.43 2.68.39-1.94 1.89.46 2.67-2.4-1.26-2.4 1.26.46-2.67-1.94-1.89 2.68-.39Z"
    />
  </Drawing>
);

export const SearchMagnifyingGlass = ({ size = 20, color = INK }: IconProps) => (
  <Drawing size={size} box="0 0 20 20">
    <g stroke={color} strokeWidth="1.33">
      <circle cx="8.75" cy="8.75" r="5.83" />
      <path d="m13 13 4.08 4.08" />
    </g>
  </Drawing>
);

export function SparkleGradient({ size = 16 }: { size?: number }) {
  const id = useId();
  const stroke = (name: string) => ({ stroke: `url(#${id}-${name})`, strokeWidth: '1.33' });
  return (
    <Drawing size={size} box="0 0 16 16">
      <path
        {...stroke('large')}
        d="M6.67 1.67c.45 3.2 1.8 4.55 5 5-3.2.45-4.55 1.8-5 5-.45-3.2-1.8-4.55-5-5 3.2-.45 4.55-1.8 5-5Z"
      />
      <path
        {...stroke('small')}
        d="M12.33 10.33c.2 1.28.72 1.8 2 2-1.28.2-1.8.72-2 2-.2-1.28-.72-1.8-2-2 1.28-.2 1.8-.72 2-2Z"
      />
      <defs>
        {['large', 'small'].map((name) => (
          <linearGradient
            key={name}
            id={`${id}-${name}`}
            x1="1.29535"
            y1="2"
            x2="16.0023"
            y2="3.95568"
            gradientUnits="userSpaceOnUse"
          >
            <stop stopColor="#40D2BF" />
            <stop offset="0.48976" stopColor="#78ADEE" />
            <stop offset="1" stopColor="#FC83BC" />
          </linearGradient>
        ))}
      </defs>
    </Drawing>
  );
}

export function UserAdd({ size = 16, color = '#ffffff' }: IconProps) {
  const id = useId();
  return (
    <Drawing size={size} box="0 0 16 16">
      <g clipPath={`url(#${id})`} stroke={color} strokeWidth="1.14286">
        <circle cx="6" cy="4.86" r="2.86" />
        <path d="M.86 14v-.86a4 4 0 0 1 4-4h2.28a4 4 0 0 1 4 4V14M13.14 5.14v4M15.14 7.14h-4" />
      </g>
      <defs>
        <clipPath id={id}>
          <rect width="16" height="16" fill={color} />
        </clipPath>
      </defs>
    </Drawing>
  );
}

export function UsersRotate({
  size = 50,
  strokeColor = '#FC83BC',
  opacity = 0.15,
  transform = 'translate(10.4546 -6) rotate(12.58)',
}: {
  size?: number;
  strokeColor?: string;
  opacity?: number;
  transform?: string;
}) {
  const id = useId();
  return (
    <Drawing size={size} box="0 0 50 52">
      <g clipPath={`url(#${id})`}>
        <g transform={transform} stroke={strokeColor} strokeOpacity={opacity} strokeWidth="2.86286">
          <circle cx="18" cy="14" r="8" />
          <path d="M2 42v-4a8 8 0 0 1 8-8h16a8 8 0 0 1 8 8v4M32 6.26a8 8 0 0 1 0 15.5M46 42v-4a8 8 0 0 0-6-7.74" />
        </g>
      </g>
      <defs>
        <clipPath id={id}>
          <rect width="48" height="48" fill="white" transform={transform} />
        </clipPath>
      </defs>
    </Drawing>
  );
}

export const RightTopCircle = ({
  size = 20,
  color = INK,
  className,
}: IconProps & { className?: string | undefined }) => (
  <Drawing size={size} box="0 0 20 20" className={className}>
    <g stroke={color} strokeWidth="1.5">
      <circle cx="10" cy="10" r="7.5" />
      <path d="m7.5 12.5 5-5M8.33 7.5h4.17v4.17" />
    </g>
  </Drawing>
);
