import { Switch } from 'react-native';

type Props = {
  /** What it turns on and off. */
  label: string;
  value: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
  /** Its track while on. */
  color?: string;
};

// A browser's switch has a thumb colour of its own for "on".
const whiteThumb = { thumbColor: '#ffffff', activeThumbColor: '#ffffff' };

export const Toggle = ({ label, value, onChange, disabled, color = '#60a5fa' }: Props) => (
  <Switch
    aria-label={label}
    value={value}
    onValueChange={onChange}
    disabled={disabled}
    trackColor={{ false: '#d1d5db', true: color }}
    {...whiteThumb}
  />
);
