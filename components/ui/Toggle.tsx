import { Switch } from 'react-native';
import { useIsSending } from './Fields';
import { SwitchRoom } from './SwitchRoom';

type Props = {
  /** What it turns on and off. */
  label: string;
  value: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
  /** Its track while on. */
  color?: string;
  /** Its thumb while on. */
  knob?: string;
};

export function Toggle({ label, value, onChange, disabled, color = '#60a5fa', knob = '#ffffff' }: Props) {
  const isSending = useIsSending();
  return (
    <SwitchRoom>
      <Switch
        hitSlop={8}
        aria-label={label}
        value={value}
        onValueChange={onChange}
        disabled={disabled || isSending}
        trackColor={{ false: '#d1d5db', true: color }}
        // A browser's switch takes the colour for "on" apart.
        {...{ thumbColor: value ? knob : '#ffffff', activeThumbColor: knob }}
      />
    </SwitchRoom>
  );
}
