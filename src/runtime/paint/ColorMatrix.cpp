#include "runtime/paint/ColorMatrix.h"

namespace rt {

static constexpr float LUMA[] = {0.299f, 0.587f, 0.114f};

// Each channel becomes `kept` times itself, plus its share times the pixel's brightness.
static ColorMatrix blendWithLuma(float kept, std::array<float, 3> shares) {
    ColorMatrix matrix;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            matrix.values[row * 4 + column] = shares[row] * LUMA[column] + (row == column ? kept : 0);
    return matrix;
}

ColorMatrix ColorMatrix::saturation(float change) {
    return blendWithLuma(1 + change, {-change, -change, -change});
}

ColorMatrix ColorMatrix::brightness(float change) {
    ColorMatrix matrix;
    for (int row = 0; row < 3; ++row) matrix.values[row * 4 + 3] = change;
    return matrix;
}

ColorMatrix ColorMatrix::tint(Color color, float amount) {
    const auto share = [&](int shift) { return amount * float(color >> shift & 255) / 255; };
    return blendWithLuma(1 - amount, {share(16), share(8), share(0)});
}

ColorMatrix ColorMatrix::operator*(const ColorMatrix& first) const {
    ColorMatrix product;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 4; ++column) {
            float sum = column == 3 ? values[row * 4 + 3] : 0;
            for (int i = 0; i < 3; ++i) sum += values[row * 4 + i] * first.values[i * 4 + column];
            product.values[row * 4 + column] = sum;
        }
    }
    return product;
}

}  // namespace rt
