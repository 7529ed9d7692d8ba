const channelsOf = (color: string) => {
  const digits = color.replace('#', '').trim();
  const whole = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  return [0, 2, 4].map((at) => Number.parseInt(whole.slice(at, at + 2), 16));
};

/** So much of the way from one colour to another. */
export function mixHex(from: string, to: string, share: number) {
  const end = channelsOf(to);
  const mixed = channelsOf(from).map((value, place) =>
    Math.round(value + ((end[place] ?? 0) - value) * share),
  );
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

/** Whichever of dark and white reads better on a colour. */
export function contrastFgForBg(color: string) {
  const [red = 0, green = 0, blue = 0] = channelsOf(color);
  return (0.299 * red + 0.587 * green + 0.114 * blue) / 255 > 0.62 ? '#1a1a1a' : '#ffffff';
}
