export const PHONE_LENGTH = 11;
export const CODE_LENGTH = 6;

/** What was typed or pasted as a mainland number. The field names the country itself. */
export const phoneIn = (text: string) => text.replace(/\D/g, '').replace(/^0*86/, '').slice(0, PHONE_LENGTH);
export const validatePhone = (phone: string) => /^1[3-9]\d{9}$/.test(phone);
export const inGroups = (phone: string) => phone.replace(/^(\d{3})(\d{4})(\d{4})$/, '$1 $2 $3');

export const codeIn = (text: string) => text.replace(/\D/g, '').slice(0, CODE_LENGTH);
