// The lens with night vision, the blur of blasts and pain, and the look under water.
@form_of lente_leve FULL
@modes blurs
