import type { FastifyRequest } from 'fastify';
import type { Arrived, Files } from './files';
import { refuse } from './refusal';
import { type Sent, sent } from './sent';

type Named = { name: string; type: string };
export type Upload = { file: Named & Arrived; fields: Sent };
/** Tells the most bytes that a file may have, or refuses it. */
export type Allowance = (file: Named) => number;

/** Takes the file of a multipart form straight to the disk, and reads its other fields. */
export async function uploadIn(
  request: FastifyRequest,
  files: Files,
  allowanceOf: Allowance,
): Promise<Upload> {
  const fields: Record<string, string> = {};
  let file: Upload['file'] | undefined;
  let refusal: unknown;
  try {
    for await (const part of request.parts()) {
      if (part.type === 'field') {
        if (part.valueTruncated) refuse(400, `内容太长：${part.fieldname}`);
        fields[part.fieldname] = String(part.value);
        continue;
      }
      try {
        const named = { name: plain(part.filename), type: part.mimetype };
        file = { ...named, ...(await files.receive(part.file, allowanceOf(named))) };
      } catch (error) {
        refusal = error;
        part.file.resume();
      }
    }
    if (refusal) throw refusal;
    return { file: file ?? refuse(400, '没有文件'), fields: sent(fields) };
  } catch (error) {
    // What came after the file was refused, or never came.
    if (file) files.forget(file);
    throw error;
  }
}

/** A phone sends the name of its file percent-encoded. */
function plain(name: string) {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
