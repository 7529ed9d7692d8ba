/** A token that can't be read, or that names no end, counts as good until the server refuses it. */
export function isTokenExpired(token: string, margin: number) {
  const exp = decodeJwtPayload(token)?.exp;
  return typeof exp === 'number' && exp <= Math.floor(Date.now() / 1000) + margin;
}

function decodeJwtPayload(token: string): { exp?: unknown } | null {
  try {
    const part = token.split('.')[1] ?? '';
    const padded = part
      .replace(/-/g, '+')
      .replace(/_/g, '/')
      .padEnd(Math.ceil(part.length / 4) * 4, '=');
    return JSON.parse(atob(padded));
  } catch {
    return null;
  }
}
