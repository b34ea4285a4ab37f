import type { RefusalDetails } from '../../../shared/api/lan/protocol'

/** A refusal for two readers: the desk shows its message, a device gets only its code and has texts of its own. */
export class CodedRefusal<Code extends string = string> extends Error {
  readonly code: Code
  readonly details: RefusalDetails

  constructor(code: Code, message: string = code, details: RefusalDetails = {}) {
    super(message)
    this.code = code
    this.details = details
  }
}
