import { type ComponentProps, useState } from 'react';
import { TextField } from './TextField';

type Props = Omit<ComponentProps<typeof TextField>, 'value' | 'onChange' | 'onChangeText' | 'most'> & {
  value: number;
  onChange: (value: number) => void;
  least: number;
  most?: number;
  /** What stands for nothing, 0 and whatever is no number; the least, unless told. */
  otherwise?: number;
  /** May have a fraction. */
  decimal?: boolean;
};

const LONGEST = 9;

/** A number to type. The text stays as it is typed while it reads as the number held. */
export function NumberField({
  value,
  onChange,
  least,
  most = Number.POSITIVE_INFINITY,
  otherwise = least,
  decimal,
  ...field
}: Props) {
  const [typed, setTyped] = useState(String(value));
  const isAsTyped = !typed.trim() || Number(typed) === value;
  function change(text: string) {
    const number = decimal ? Number(text) : Math.trunc(Number(text));
    setTyped(text);
    onChange(number && Number.isFinite(number) ? Math.min(Math.max(number, least), most) : otherwise);
  }
  return (
    <TextField
      {...field}
      inputMode={decimal ? 'decimal' : 'numeric'}
      most={LONGEST}
      placeholder={String(otherwise)}
      value={isAsTyped ? typed : String(value)}
      onChangeText={change}
    />
  );
}
