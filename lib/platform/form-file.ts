/** A file on the device; `size` in bytes, where it is known. */
export type LocalFile = { uri: string; name: string; type: string; size?: number };

/** The phone's transport reads the file itself. */
export const bodyOf = async (file: LocalFile) => file as unknown as Blob;
