export { calculateVatAmount, extractVatFromGross, normalizeVatRate } from '../../shared/vat'
